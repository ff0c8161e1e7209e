/*
 * Keeps the price of one fire insurance in step with the lease and the chosen terms until it is
 * hired. The insurance lives in `LeaseDraft`, and this component reads and writes it there by its
 * position. A change of terms is stored first, then the choices are fitted to the lease, a request
 * is built, and `LatestAnswer` asks the broker after a pause. The answer is written back into the
 * draft as a change that the user need not confirm. Canceling a hired one goes through a dialog
 * and then saves.
 */
import { afterNextRender, Component, computed, inject, Injector, input, output, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { NoticeService } from '#core/notices/notice.service';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { DayFieldComponent } from '#widgets/dates/day-field.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { InputTextareaComponent } from '#widgets/fields/input-textarea.component';
import { InputValueCurrencyComponent } from '#widgets/fields/input-value-currency.component';
import { InputAutocompleteComponent } from '#widgets/fields/suggestions/input-autocomplete.component';
import { ChoiceFieldComponent } from '#widgets/forms/choice-field.component';
import { withStart } from '../../inputs/insurances/insurance-term';
import { LatestAnswer } from '#core/requests/latest-answer';
import type { LeaseInsurance } from '../../lease-guarantee';
import { LeaseService } from '../../lease.service';
import { LeaseDraft } from '../../wizard/lease-draft.service';
import { onChange } from '../../wizard/on-change';
import { LeaseEnding } from '../../wizard/terms/lease-ending.service';
import {
  fittingChoices,
  insuranceRequest,
  insuranceTypes,
  isResidential,
  payerOf,
  withInsurance,
} from './insurance-rules';
import { LeaseHiring } from '../lease-hiring.service';
import { PartnerRefusals } from '../partner-refusals';

/** Debounce in milliseconds. */
const PAUSE = 600;

/**
 * A fire insurance that is quoted, hired and canceled at the broker. A change of the terms asks for the price again. Until the
 * broker has answered, the former one stays, but can't be hired.
 */
@Component({
  selector: 'fire-insurance',
  imports: [
    ChoiceFieldComponent,
    DayFieldComponent,
    InputAutocompleteComponent,
    InputFieldComponent,
    InputTextareaComponent,
    InputValueCurrencyComponent,
    TranslateKnownPipe,
    TranslatePipe,
  ],
  templateUrl: './fire-insurance.component.html',
  styleUrls: ['../../inputs/blocks.css', '../partner.css'],
  providers: [LatestAnswer],
  host: { '[class]': "residential() ? 'residential' : 'business'" },
})
export class FireInsuranceComponent {
  readonly insurance = input.required<LeaseInsurance>();
  /** The position in the draft's `insurances`. */
  readonly place = input.required<number>();
  /** Emits the translation key of another kind of insurance. */
  readonly typeChosen = output<string>();
  readonly calendarShown = output<boolean>();

  protected readonly hiring = inject(LeaseHiring);
  readonly #draft = inject(LeaseDraft);
  readonly #ending = inject(LeaseEnding);
  readonly #leases = inject(LeaseService);
  readonly #refusals = inject(PartnerRefusals);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);

  /**
   * Provided by this component, so each insurance on the page has its own question and doesn't
   * displace another's.
   */
  protected readonly answer = inject(LatestAnswer);
  /**
   * The translated reason why there is no new price; empty while there is none.
   */
  protected readonly failure = signal('');
  protected readonly today = this.#draft.today();
  protected readonly withStart = withStart;
  protected readonly suggestions = computed(() =>
    insuranceTypes.map((key) => ({ value: this.#texts.getTranslation(key), display_value: key })),
  );
  protected readonly companyTypes = ['service', 'deposit', 'factory', 'commerce', 'office_clinic'] as const;
  protected readonly residential = computed(() => isResidential(this.#draft.lease()));
  /**
   * From here on the terms are those of a contract, so no price is asked for or applied any more.
   */
  protected readonly hired = computed(() => !!this.insurance().insurance_id);

  constructor() {
    // Facts of the lease, outside the insurance itself, whose change calls for a new price: its
    // type, its property and who pays. There may be no payer yet, hence the empty object.
    const insured = (): unknown => {
      const lease = this.#draft.lease();
      const { db_id, cpf, cnpj } = payerOf(lease) ?? {};
      return [lease.lease_type, lease.property?.db_id, lease.property?.zipcode, db_id, cpf, cnpj];
    };
    // The lease can change in quick steps, so this waits for the pause like an edit of the terms.
    onChange(insured, () => this.calculateInsurance(PAUSE), inject(Injector));
    // Required inputs can't be read in the constructor yet, and `calculateInsurance` needs
    // `place`. The first price is asked for without a pause.
    afterNextRender(() => this.calculateInsurance());
  }

  /**
   * For what the user edits, in contrast to `#follow`, which is for consequences and the broker's
   * answers.
   */
  protected change(changes: Partial<LeaseInsurance>): void {
    this.#draft.change((lease) => withInsurance(lease, this.place(), changes));
  }

  /**
   * Stores before it asks, because the request is built from the draft.
   */
  protected changeTerms(changes: Partial<LeaseInsurance>): void {
    this.change(changes);
    this.calculateInsurance(PAUSE);
  }

  /**
   * Asks for the price of the terms as they are in the draft now. A hired insurance is left
   * untouched.
   */
  protected calculateInsurance(pause = 0): void {
    if (this.hired()) return;
    // Must precede the request: a choice that doesn't fit the lease, such as a complete assistance
    // for a business, is replaced in the draft, which `#current` then reads again.
    this.#follow(fittingChoices(this.#draft.lease(), this.#current()));
    const request = insuranceRequest(this.#draft.lease(), this.#current(), this.today);
    this.failure.set('');
    // A text is the translation key of what is missing, for example 'tenant_phone_missing'.
    if (typeof request === 'string') {
      // An earlier question may still be waiting or under way, and its price would belong to terms
      // that no longer hold.
      this.answer.cancel();
      this.failure.set(this.#texts.getTranslation(request));
      return this.#notices.error(request, { duration: 5000 });
    }
    this.answer.ask({
      pause,
      // The request was built before the pause, so a later change has to ask anew, as
      // `changeTerms` does.
      ask: () => this.#leases.calculateInsurance(request),
      take: ({ value, recurrent_value, recurrent_total, values_simulated, start_at, end_at }) => {
        const terms = { installment_value: recurrent_value, installments: recurrent_total, start_at, end_at };
        // The insurance may have been hired while the broker was answering; its contract must not
        // be overwritten by a quote. The broker's dates replace those in the draft along with the
        // price.
        if (!this.hired()) this.#follow({ value, values_simulated, ...terms });
      },
      // Leaves the former price in the draft and just shows the reason.
      fail: (error) => this.failure.set(this.#refusals.tell('fireQuote', error)),
    });
  }

  protected async cancelFireInsurance(): Promise<void> {
    const style = 'charged-confirmation-alert';
    // The lease is saved if the user agrees and the cancellation succeeds. After a refusal in the
    // dialog the broker isn't contacted at all.
    const question = { title: 'cancel_fire_insurance', message: 'cancel_fire_insurance_message', danger: true, style };
    if ((await this.#dialogs.confirm(question)) && (await this.#ending.cancelFireInsurance(this.insurance())))
      await this.hiring.save();
  }

  /** Reads the draft, since the input is updated only with the next rendering. */
  #current(): LeaseInsurance {
    // `place` has to point at an existing insurance, which the assertion takes for granted.
    return this.#draft.lease().insurances[this.place()]!;
  }

  #follow(changes: Partial<LeaseInsurance>): void {
    this.#draft.follow((lease) => withInsurance(lease, this.place(), changes));
  }
}
