/*
 * Shows the surety bond of a lease: a hired bond with its number and value, a warning if the lease
 * isn't residential, or the quoted offers. The guarantee lives in `GuaranteeDraft` and the prices
 * in `BondQuote`; what is shown is computed from them, and the user's changes go back to them. A
 * quote comes first, then the choice of an offer, then hiring. Estimated prices can't be hired:
 * they lead to switching the integration on and to a new quote. For a hired bond, `newHire`
 * changes the guarantee in the draft and quotes again.
 */
import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { Navigation } from '#core/navigation/navigation.service';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { LeaseDraft } from '../wizard/lease-draft.service';
import { BondQuote } from './bond-quote.service';
import { GuaranteeDraft } from './guarantee-draft.service';
import { isHiredBond, renewedBond } from './guarantee-rules';
import { isResidential } from './insurance/insurance-rules';
import { LeaseHiring } from './lease-hiring.service';
import { bondOffer, OfferChoiceComponent } from './offer-choice.component';
import { Partners } from './partners.service';

/** The partner insurer's surety bond: offers, hiring and renewal. */
@Component({
  selector: 'porto-bond',
  imports: [OfferChoiceComponent, TranslatePipe, ValueFormatPipe],
  template: `
    @let details = edits.details();
    @if (hired()) {
      <p class="hired">
        <i class="icon" aria-hidden="true">verified_user</i>
        <span>
          {{ 'surety_bond_number' | translate }}: {{ details.surety_bond_number }} ·
          {{ details.value | valueFormat: 'currency' }}
          @if ((details.recurrent_total ?? 0) > 1) {
            ({{ details.recurrent_total }}x {{ details.recurrent_value | valueFormat: 'currency' }})
          }
        </span>
      </p>
    } @else if (!available()) {
      <p class="warning">{{ 'warning' | translate }}: {{ 'commercial_insurance_unavailable' | translate }}</p>
    } @else if (offers().length) {
      @if (quote.isEstimate()) {
        <p class="note">{{ 'not_enabled_info' | translate }}</p>
      }
      <p class="note">{{ 'porto_insurance_options' | translate }}</p>
      <offer-choice
        [label]="'porto_insurance_options' | translate"
        [offers]="offers()"
        [chosen]="details.payment_condition"
        (chosenChange)="choose($event)"
      />
    }
    @if (quote.failure(); as failure) {
      <p class="failure">{{ failure }}</p>
    }
    <div class="actions">
      <button type="button" class="button" (click)="openGuaranteeDetailsModal()">
        {{ 'hiring_data' | translate }}
      </button>
      @if (quote.loading()) {
        <span class="spinner" role="status" [attr.aria-label]="'loading' | translate"></span>
      } @else if (hired()) {
        <button type="button" class="button" (click)="newHire()">
          {{ (hasEnded() ? 'new_hire' : 'cancel_new_hire') | translate }}
        </button>
      } @else if (offers().length) {
        <button
          type="button"
          class="icon-button"
          [title]="'calculate_insurance' | translate"
          [attr.aria-label]="'calculate_insurance' | translate"
          (click)="quote.calculateGuarantee()"
        >
          <i class="icon" aria-hidden="true">autorenew</i>
        </button>
        <button type="button" class="button hire" (click)="hireGuarantee()">{{ 'hire_insurance' | translate }}</button>
      } @else {
        <button type="button" class="button hire" [disabled]="!available()" (click)="quote.calculateGuarantee()">
          {{ 'calculate_insurance' | translate }}
        </button>
      }
    </div>
  `,
  styleUrls: ['../inputs/blocks.css', './partner.css'],
})
export class PortoBondComponent {
  protected readonly edits = inject(GuaranteeDraft);
  protected readonly quote = inject(BondQuote);
  readonly #draft = inject(LeaseDraft);
  readonly #hiring = inject(LeaseHiring);
  readonly #partners = inject(Partners);
  readonly #dialogs = inject(Dialogs);
  readonly #navigation = inject(Navigation);

  /**
   * The template tests this first, so a hired bond is shown even if the lease no longer counts as
   * residential.
   */
  protected readonly hired = computed(() => isHiredBond(this.edits.guarantee()));
  /**
   * On the end day itself this is still false; it turns true on the day after. It decides between
   * the label for a new hire and the one for canceling, and which question `newHire` asks.
   */
  protected readonly hasEnded = computed(() => this.#draft.today() > this.edits.guarantee().end_at);
  /**
   * False disables the button that asks for a first quote and shows the warning instead of offers.
   */
  protected readonly available = computed(() => isResidential(this.#draft.lease()));
  /**
   * Derived from the quote, so a new quote replaces the list without any copying here.
   */
  protected readonly offers = computed(() => this.quote.migraPaymentOptions().map(bondOffer));

  protected choose(condition: string | undefined): void {
    // The choice list emits just the payment condition, while the quote needs the whole option, so
    // it is looked up again in the same list that the offers were made from.
    this.quote.setPaymentOption(this.quote.migraPaymentOptions().find((one) => one.payment_condition === condition)!);
  }

  /** With estimated prices, offers to switch the integration on and asks for real prices instead. */
  protected async hireGuarantee(): Promise<void> {
    // Real prices go straight to hiring, which gets a function to open the hiring data. With
    // estimates nothing is hired in this call, even if the integration was switched on: the user
    // sees the real prices first and has to press the button again.
    if (!this.quote.isEstimate()) await this.#hiring.hireBond(() => this.openGuaranteeDetailsModal());
    else if (await this.#partners.activated('migraSeguros')) await this.quote.calculateGuarantee();
  }

  protected async newHire(): Promise<void> {
    // Before the end day has passed, a new hire means giving up a bond that still runs, so the
    // question warns about the cancellation.
    const question = this.hasEnded()
      ? { title: 'new_hire_alert' }
      : { title: 'attention_with_exclamation', message: 'cancel_new_hire_alert' };
    // Nothing has changed up to here, so declining leaves the hired bond in the draft as it was.
    if (!(await this.#dialogs.confirm({ ...question, style: 'charged-confirmation-alert' }))) return;
    // The draft is changed before the quote is requested. It stays changed if no prices come back.
    this.edits.change(renewedBond(this.edits.guarantee()));
    await this.quote.calculateGuarantee();
  }

  /**
   * Opens the hiring data in a modal, by the name it has in the list of screens. The lease's
   * property and rental parameters go along with the current details, and the promise is held
   * until the modal closes.
   */
  protected async openGuaranteeDetailsModal(): Promise<void> {
    const data = await this.#navigation.openModal(
      'GuaranteeHiringComponent',
      {
        guaranteeMode: 'hiring',
        item: this.edits.details(),
        property: this.#draft.lease().property ?? undefined,
        parameters: this.#draft.rentalParams(),
        notEnabled: false,
      },
      { style: 'modal-tablet-full-screen modal-desktop-slim-size form-feature-desktop', closeOnOutside: false },
    );
    // Closing the modal without a result leaves the details untouched.
    if (data) this.edits.changeDetails(data);
  }
}
