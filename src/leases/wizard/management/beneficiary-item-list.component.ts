/*
 * Lets the user edit who receives the rent and in what shares, and warns when these don't add up
 * or differ from the owners. The list lives in the draft and no copy is kept here: changes pass
 * through `set`, and the computed signals then follow. Adding contacts ends with a request that
 * looks up their accounts.
 */
import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { forkJoin } from 'rxjs';
import { nextOwnerPercentage } from '#properties/owner-shares';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { LatestAnswer } from '#core/requests/latest-answer';
import { differ } from '#core/utils/differ';
import { PartyContacts } from '../../inputs/parties/party-contacts.service';
import type { LeaseBeneficiary } from '../../lease';
import { OnlendingType } from '../../lease-enums';
import { LeaseDraft } from '../lease-draft.service';
import { addUpTo100, matchOwners, toAccount, usualAccount } from './beneficiaries';
import { LeaseBeneficiaryItemComponent } from './lease-beneficiary-item.component';

/** The contacts that receive the rent, by default the owners. */
@Component({
  selector: 'beneficiary-item-list',
  imports: [FormSectionComponent, LeaseBeneficiaryItemComponent, TranslatePipe],
  template: `
    <form-section heading="beneficiaries" action="add" (act)="beneficiaryAdd()">
      <p class="note">{{ 'lease_beneficiaries_description' | translate }}</p>
      @if (accounts.pending()) {
        <span class="spinner" role="status" [attr.aria-label]="'loading' | translate"></span>
      } @else {
        @for (payee of beneficiaries(); track payee.db_id) {
          <lease-beneficiary-item
            [beneficiary]="payee"
            [onlending_type]="type()"
            (beneficiaryChange)="set(beneficiaries().with($index, $event))"
            (beneficiaryRemoved)="set(beneficiaries().toSpliced($index, 1))"
          />
        }
      }
      @if (redirects()) {
        <p class="note" role="status">{{ 'lease_beneficiaries_get_unpaid' | translate }}</p>
      }
      @if (warning(); as key) {
        <p class="warning" role="status">
          <img src="assets/icon/report.svg" alt="" width="20" height="20" /><small>{{ key | translate }}</small>
        </p>
      }
    </form-section>
  `,
  styleUrl: '../../inputs/blocks.css',
})
export class BeneficiaryItemListComponent {
  readonly #draft = inject(LeaseDraft);
  readonly #people = inject(PartyContacts);
  /**
   * While an answer is pending, the template shows a spinner in place of the rows, so they can't
   * be edited meanwhile.
   */
  protected readonly accounts = new LatestAnswer();

  protected readonly beneficiaries = computed(() => this.#draft.lease().beneficiaries);
  protected readonly type = computed(() => this.#draft.lease().onlending.onlending_type);
  /**
   * The sum is checked first: shares of 60 and 30 give the percent error, whoever the owners are.
   * Shares of 60 and 40 add up, but are reported as a mismatch if the owners hold 50 each. The
   * empty string hides the warning.
   */
  protected readonly warning = computed(() => {
    const [payees, owners] = [this.beneficiaries(), this.#draft.newOwners()];
    if (!addUpTo100(payees)) return 'beneficiaries_percent_error';
    return owners.length && !matchOwners(payees, owners) ? 'lease_beneficiaries_dont_match_owners' : '';
  });

  /** Rent that is received but not paid out yet goes to the new payees too, unless the property has new owners. */
  protected readonly redirects = computed(() => {
    const { has_invoice, beneficiaries: before } = this.#draft.opened();
    // Only contacts and shares are compared, so choosing another account for the same payee
    // doesn't show the note.
    const sharesIn = (payees: readonly LeaseBeneficiary[]): unknown =>
      payees.map(({ db_id, percent }) => [db_id, percent]);
    return has_invoice && !this.#draft.ownersChanged() && differ(sharesIn(this.beneficiaries()), sharesIn(before));
  });

  /**
   * Automatic payouts need an account. Fills it in for beneficiaries without one if `usualAccount` finds a clear
   * choice.
   */
  getBeneficiaries(): void {
    const without = this.beneficiaries().filter(({ bank_data, split_pix }) => !bank_data && !split_pix);
    // `forkJoin` completes without a value for an empty array, so `take` would get no contacts.
    // Cancelling also ends the wait for an earlier request that is no longer needed.
    if (this.type() === OnlendingType.Manual || !without.length) return this.accounts.cancel();
    this.accounts.ask({
      ask: () => forkJoin(without.map((payee) => this.#people.read(payee))),
      take: (contacts) =>
        this.set(
          this.beneficiaries().map((payee) => {
            // `forkJoin` keeps the order of its sources, so both lists share their indexes. The
            // payees are read again and matched by object identity: one that was replaced during
            // the request gives -1, finds no contact and stays as it is.
            const contact = contacts[without.indexOf(payee)];
            return contact ? { ...payee, ...usualAccount(contact, this.type()) } : payee;
          }),
        ),
    });
  }

  protected async beneficiaryAdd(): Promise<void> {
    // Each party is stored before the next one is handled, so the next percentage takes the shares
    // just given into account.
    for (const party of await this.#people.pick(this.beneficiaries())) {
      const percent = nextOwnerPercentage(this.beneficiaries().map((payee) => ({ percentage: payee.percent })));
      // `toAccount(1)` sets both accounts to null, which is how `getBeneficiaries` recognises the
      // new payees. It runs after the loop, so one joined request covers them all.
      this.set([...this.beneficiaries(), { ...party, percent, ...toAccount(1) }]);
    }
    this.getBeneficiaries();
  }

  /**
   * Expects the complete list, as it replaces the one in the draft; callers build a new array
   * instead of changing the current one.
   */
  protected set(beneficiaries: LeaseBeneficiary[]): void {
    this.#draft.change({ beneficiaries });
  }
}
