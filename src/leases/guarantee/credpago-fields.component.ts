/*
 * Asks for CredPago's plans for the current rent and charges and writes the chosen plan into the
 * guarantee draft. A change of these terms removes the plans and asks again after a pause; the
 * answer then updates the draft, but leaves a price that was agreed or typed. The last offered
 * price is remembered to tell these cases apart. Once the guarantee is hired, no more plans are
 * requested.
 */
import { afterNextRender, Component, computed, inject, Injector, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { type FieldValue, InputFieldComponent } from '#widgets/fields/input-field.component';
import { InputTextareaComponent } from '#widgets/fields/input-textarea.component';
import { InputValueCurrencyComponent } from '#widgets/fields/input-value-currency.component';
import { PopoverItemsComponent } from '#widgets/popovers/popover-items.component';
import { LatestAnswer } from '#core/requests/latest-answer';
import type { CredPagoRequest } from '../lease-answers';
import type { CredPagoPlanOption } from '../lease-guarantee';
import { LeaseService } from '../lease.service';
import { LeaseDraft } from '../wizard/lease-draft.service';
import { onChange } from '../wizard/on-change';
import { GuaranteeDraft } from './guarantee-draft.service';
import { installmentsWithin, setupAmounts, setupValue, withInstallments, withPlan } from './guarantee-rules';
import { LeaseHiring } from './lease-hiring.service';
import { OfferChoiceComponent, planOffer } from './offer-choice.component';
import { PartnerRefusals } from './partner-refusals';
import { Partners } from './partners.service';

/** Debounce in milliseconds. */
const PAUSE = 400;
/**
 * Upper limit for the setup installments, applied when the user types a number.
 */
const MOST_SETUP_INSTALLMENTS = 3;

/** CredPago's plans for the lease's rent, and how the chosen one is paid. */
@Component({
  selector: 'credpago-fields',
  imports: [
    InputFieldComponent,
    InputTextareaComponent,
    InputValueCurrencyComponent,
    OfferChoiceComponent,
    TranslatePipe,
    ValueFormatPipe,
  ],
  templateUrl: './credpago-fields.component.html',
  styleUrls: ['../inputs/blocks.css', './partner.css'],
  styles: '.line input-value-currency { flex: 1 }',
})
export class CredPagoFieldsComponent {
  protected readonly edits = inject(GuaranteeDraft);
  protected readonly hiring = inject(LeaseHiring);
  readonly #draft = inject(LeaseDraft);
  readonly #leases = inject(LeaseService);
  readonly #partners = inject(Partners);
  readonly #refusals = inject(PartnerRefusals);
  readonly #navigation = inject(Navigation);
  readonly #plans = signal<readonly CredPagoPlanOption[]>([]);
  /** The price of the chosen plan in the latest answer. Another one in the field was agreed or typed. */
  #price: number | undefined;

  protected readonly answer = new LatestAnswer();
  protected readonly failure = signal('');
  /**
   * A property_id in the details marks a hired guarantee, whose terms no longer follow new offers.
   */
  protected readonly hired = computed(() => !!this.edits.details().property_id);
  protected readonly offers = computed(() => this.#plans().map(planOffer));
  /**
   * Undefined while no plans are loaded, or when the stored plan isn't among those offered.
   */
  protected readonly plan = computed(() =>
    this.#plans().find(({ name }) => name === this.edits.details().credpago_type),
  );
  protected readonly setupValue = setupValue;

  constructor() {
    // The old offers go at once, since they belong to the old terms. New ones are requested only
    // if the partner is active, without offering to switch it on.
    const renew = (): void => {
      this.#plans.set([]);
      if (this.#partners.isActive('credPago')) this.#ask(PAUSE);
    };
    const follow = (): void => {
      // If the terms change before the first answer, the stored price counts as the offered one.
      // With 90 stored and 99 in the new answer, the field then follows to 99; without this line
      // it would stay at 90.
      this.#price ??= this.edits.details().value;
      renew();
    };
    // Watches exactly the values that a request sends: the rent, the condominium value and the
    // other taxes.
    onChange(() => this.#request(), follow, inject(Injector));
    // A lease with a plan just shows it. Without a plan, the user may be offered to switch the integration on.
    if (this.edits.details().credpago_type) renew();
    else afterNextRender(() => this.calculateCredPagoGuarantee());
  }

  /**
   * Asks without a pause, but only once the integration is active.
   */
  protected async calculateCredPagoGuarantee(): Promise<void> {
    if (await this.#partners.activated('credPago')) this.#ask();
  }

  protected setCredPagoPaymentOption(name: string | undefined): void {
    // The name must be one of the current offers; the lookup has no fallback.
    const plan = this.#plans().find((one) => one.name === name)!;
    this.edits.changeDetails(withPlan(this.edits.details(), plan));
    // The next answer compares the field with this price to see whether it was changed by hand.
    this.#price = plan.value;
  }

  /** An emptied field gets its default value when the user leaves it. */
  protected changeCredPagoInstallment(typed: FieldValue): void {
    // An emptied field is stored as 0 for the time being. Without a loaded plan the typed number
    // is taken as it is, because there is nothing to derive the installments from.
    const plan = this.plan();
    this.edits.changeDetails(
      typed === null || !plan ? { guarantee_installment: Number(typed) } : withInstallments(plan, +typed),
    );
  }

  protected changeSetupInstallment(typed: FieldValue): void {
    // An emptied field becomes 0 and isn't passed through the limit.
    const setup_installment = typed === null ? 0 : installmentsWithin(+typed, MOST_SETUP_INSTALLMENTS);
    this.edits.changeDetails({ setup_installment });
  }

  protected async showOptionsSetupValue(event: Event): Promise<void> {
    const items = setupAmounts(this.plan()?.name).map((value) => ({ name: `R$${value}`, value }));
    const chosen = await this.#navigation.openPopover(PopoverItemsComponent, { items }, { event });
    // Closing the popover without a choice keeps the current value.
    if (chosen) this.edits.changeDetails({ setup_value: chosen.value });
  }

  #request(): CredPagoRequest {
    // Charges that are missing count as 0.
    const { condominium_value = 0, other_taxes = 0 } = this.edits.details();
    return { lease_value: this.#draft.lease().value, condominium_value, other_taxes };
  }

  #ask(pause = 0): void {
    // A hired guarantee, or one of another type, must not be changed by an answer about plans.
    if (this.hired() || this.edits.guarantee().guarantee_type !== 'credpago') return;
    this.failure.set('');
    this.answer.ask({
      pause,
      // The request is built inside the callback, so it holds the terms at the moment of asking.
      ask: () => this.#leases.calculateCredPagoGuarantee(this.#request()),
      take: ({ options }) => {
        // Must come first, because `plan` is looked up in this list just below.
        this.#plans.set(options);
        const details = this.edits.details();
        // The first option steps in if the chosen plan isn't offered. A known plan changes the
        // draft only if the field still holds the last offered price and that price moved: 90 in
        // the field and 90 before follows to 99, while a typed 80 stays. On opening a stored plan
        // no price is remembered yet, so its stored value stays too.
        const [known, plan] = [this.plan(), this.plan() ?? options[0]];
        if (plan && (!known || (details.value === this.#price && plan.value !== this.#price)))
          this.edits.followDetails(withPlan(details, plan));
        // Becomes undefined if there are no options; the draft is then left alone.
        this.#price = plan?.value;
      },
      fail: (error) => this.failure.set(this.#refusals.tell('credPago', error)),
    });
  }
}
