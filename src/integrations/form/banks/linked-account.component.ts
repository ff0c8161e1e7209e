/*
 * Shows the name of the linked account and lets the user pick another in a popover anchored to the
 * clicked element. The accounts come from a `Reading` that also tells whether it is loading and
 * why it failed. A pick without a list reads once more before giving up with a notice. The choice
 * is written to the form tree of whichever bank entry passed it in.
 */
import { Component, DestroyRef, inject, input } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { Reading } from '#core/requests/reading';
import { FinancialAccountsService } from '#financial/financial-accounts.service';
import { refusalTexts } from '#financial/refusals';
import type { LinkedAccount } from '../../integration';
import { SECTION_PARTS } from '../section-parts';

/** The agency's financial account in which a bank's transactions are booked. */
@Component({
  selector: 'linked-account',
  imports: [SECTION_PARTS],
  template: `
    <picked-field
      name="account"
      [label]="'integration_linked_account' | translate"
      [text]="account()().value()?.name ?? ''"
      [loading]="choices.loading()"
      [holds]="account()"
      (pick)="selectAccount($event)"
    />
  `,
})
export class LinkedAccountComponent {
  readonly account = input.required<FieldTree<LinkedAccount | null>>();
  readonly #refusalOf = refusalTexts();
  readonly #life = inject(DestroyRef);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #accounts = inject(FinancialAccountsService);
  protected readonly choices = new Reading(() => this.#accounts.getAccounts());

  protected async selectAccount(element: Element): Promise<void> {
    // After a failed read there is no value, so a new click also serves as a retry.
    if (!this.choices.value()) await this.choices.again();
    // The component may have gone during the wait. Without this check, a popover or a notice could
    // appear for a form that the user has left.
    if (this.#life.destroyed) return;
    const accounts = this.choices.value()?.accounts;
    if (!accounts) return this.#notices.error(this.#refusalOf(this.choices.failure(), 'financial_accounts_not_read'));
    const options = { element, style: 'financial-accounts-popover' };
    const chosen = await this.#navigation.openPopover('TransactionAccountsComponent', { accounts }, options);
    // All users can read integrations, but only some may see accounts. So only store the account's key and name.
    if (chosen?.db_id) this.account()().value.set({ db_id: chosen.db_id, name: chosen.name });
  }
}
