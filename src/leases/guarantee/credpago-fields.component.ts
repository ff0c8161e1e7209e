import { afterNextRender, Component, computed, inject, Injector, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { InputTextareaComponent } from '#widgets/fields/input-textarea.component';
import { InputValueCurrencyComponent } from '#widgets/fields/input-value-currency.component';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { LatestAnswer } from '#core/requests/latest-answer';
import type { CredPagoRequest } from '../lease-answers';
import type { CredPagoPlanOption } from '../lease-guarantee';
import { LeaseService } from '../lease.service';
import { LeaseDraft } from '../wizard/lease-draft.service';
import { onChange } from '../wizard/on-change';
import { GuaranteeDraft } from './guarantee-draft.service';
import { setupAmounts, setupValue, withInstallments, withPlan } from './guarantee-rules';
import { LeaseHiring } from './lease-hiring.service';
import { OfferChoiceComponent, planOffer } from './offer-choice.component';
import { PartnerRefusals } from './partner-refusals';
import { Partners } from './partners.service';

/** Debounce in milliseconds. */
const PAUSE = 400;
const MOST_SETUP_INSTALLMENTS = 3;

const counts = (most: number): { name: string; count: number }[] =>
  Array.from({ length: most }, (_, i) => ({ name: `${i + 1}x`, count: i + 1 }));

/** CredPago's plans for the lease's rent, and how the chosen one is paid. */
@Component({
  selector: 'credpago-fields',
  imports: [
    InputTextareaComponent,
    InputValueCurrencyComponent,
    OfferChoiceComponent,
    SelectFieldComponent,
    TranslatePipe,
    ValueFormatPipe,
  ],
  providers: [ValueFormatPipe],
  templateUrl: './credpago-fields.component.html',
  styleUrls: ['../inputs/blocks.css', './partner.css'],
})
export class CredPagoFieldsComponent {
  protected readonly edits = inject(GuaranteeDraft);
  protected readonly hiring = inject(LeaseHiring);
  readonly #draft = inject(LeaseDraft);
  readonly #leases = inject(LeaseService);
  readonly #partners = inject(Partners);
  readonly #refusals = inject(PartnerRefusals);
  readonly #format = inject(ValueFormatPipe);
  readonly #plans = signal<readonly CredPagoPlanOption[]>([]);

  protected readonly answer = new LatestAnswer();
  protected readonly failure = signal('');
  protected readonly hired = computed(() => !!this.edits.details().property_id);
  protected readonly offers = computed(() => this.#plans().map(planOffer));
  protected readonly plan = computed(() =>
    this.#plans().find(({ name }) => name === this.edits.details().credpago_type),
  );
  protected readonly installments = computed(() => counts(this.plan()?.max_installment ?? 0));
  protected readonly setupInstallments = counts(MOST_SETUP_INSTALLMENTS);
  protected readonly setup = computed(() => this.#money(setupValue(this.edits.details())));
  protected readonly setupChoices = computed(() =>
    setupAmounts(this.plan()?.name).map((value) => ({ name: this.#money(value), value })),
  );

  constructor() {
    const renew = (): void => {
      this.#plans.set([]);
      if (this.#partners.isActive('credPago')) this.#ask(PAUSE);
    };
    onChange(() => this.#request(), renew, inject(Injector));
    // A lease with a plan just shows it. Without a plan, the user may be offered to switch the integration on.
    if (this.edits.details().credpago_type) renew();
    else afterNextRender(() => this.calculateCredPagoGuarantee());
  }

  protected async calculateCredPagoGuarantee(): Promise<void> {
    if (await this.#partners.activated('credPago')) this.#ask();
  }

  protected setCredPagoPaymentOption(name: string | undefined): void {
    this.edits.changeDetails(
      withPlan(
        this.edits.details(),
        this.#plans().find((plan) => plan.name === name)!,
      ),
    );
  }

  protected changeCredPagoInstallment(count: number): void {
    this.edits.changeDetails(withInstallments(this.plan()!, count));
  }

  #request(): CredPagoRequest {
    const { condominium_value = 0, other_taxes = 0 } = this.edits.details();
    return { lease_value: this.#draft.lease().value, condominium_value, other_taxes };
  }

  #ask(pause = 0): void {
    if (this.hired() || this.edits.guarantee().guarantee_type !== 'credpago') return;
    this.failure.set('');
    this.answer.ask({
      pause,
      ask: () => this.#leases.calculateCredPagoGuarantee(this.#request()),
      take: ({ options }) => {
        this.#plans.set(options);
        const plan = this.plan() ?? options[0];
        if (plan) this.edits.followDetails(withPlan(this.edits.details(), plan));
      },
      fail: (error) => this.failure.set(this.#refusals.textOf('credPago', error)),
    });
  }

  #money(value: number): string {
    return String(this.#format.transform(value, 'currency'));
  }
}
