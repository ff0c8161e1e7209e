import { computed, inject, Injectable, Injector, signal } from '@angular/core';
import { catchError, of, throwError } from 'rxjs';
import { TranslateUtils } from '#core/language/translate-utils';
import { LatestAnswer } from '#core/requests/latest-answer';
import type { Lease } from '../lease';
import type { BrokerPaymentOption, GuaranteeQuote } from '../lease-guarantee';
import { LeaseService } from '../lease.service';
import { LeaseDraft } from '../wizard/lease-draft.service';
import { onChange } from '../wizard/on-change';
import { GuaranteeDraft } from './guarantee-draft.service';
import { bondRequest, isHiredBond, simulatedOption } from './guarantee-rules';
import { isResidential } from './insurance/insurance-rules';
import { LeaseHiring } from './lease-hiring.service';
import { brokerIsOff, PartnerRefusals, refusalKey } from './partner-refusals';

/** Debounce in milliseconds. */
const PAUSE = 600;

const wantsQuote = (lease: Lease): boolean =>
  lease.guarantee.guarantee_type === 'migra_surety_bond' && !isHiredBond(lease.guarantee) && isResidential(lease);

/** The insurer's offers for a surety bond. A change of the terms removes them and asks again. */
@Injectable()
export class BondQuote {
  readonly #draft = inject(LeaseDraft);
  readonly #edits = inject(GuaranteeDraft);
  readonly #hiring = inject(LeaseHiring);
  readonly #leases = inject(LeaseService);
  readonly #refusals = inject(PartnerRefusals);
  readonly #texts = inject(TranslateUtils);
  readonly #answer = new LatestAnswer();
  readonly #quote = signal<GuaranteeQuote | undefined>(undefined);
  readonly #failure = signal('');
  readonly #look: () => void;

  readonly loading = this.#answer.pending;
  /** Why the last request failed, in the user's language. */
  readonly failure = this.#failure.asReadonly();
  readonly migraPaymentOptions = computed(() => this.#quote()?.payment_options ?? []);
  /** The offers are our own estimate because the agency can't ask the insurer yet. They can't be hired. */
  readonly isEstimate = computed(() => this.#quote()?.id === '');

  constructor() {
    const terms = (): unknown => wantsQuote(this.#draft.lease()) && bondRequest(this.#draft.lease());
    const renew = (): void => {
      this.#quote.set(undefined);
      this.#ask(PAUSE);
    };
    this.#look = onChange(terms, renew, inject(Injector));
    this.#ask();
  }

  /** Asks for offers. Saves a new lease first, because the insurer needs a stored one. */
  async calculateGuarantee(): Promise<void> {
    if (!wantsQuote(this.#draft.lease()) || !(await this.#hiring.stored())) return;
    this.#look();
    this.#ask();
  }

  setPaymentOption(option: BrokerPaymentOption): void {
    this.#edits.changeDetails(termsOf(option));
  }

  #ask(pause = 0): void {
    const lease = this.#draft.lease();
    const { start_at, end_at } = lease.guarantee;
    this.#failure.set('');
    if (!wantsQuote(lease) || !lease.db_id) return this.#answer.cancel();
    if (!start_at || end_at <= start_at) {
      this.#failure.set(this.#texts.getTranslation('guarantee_period_invalid'));
      return this.#answer.cancel();
    }
    const estimate = (): GuaranteeQuote => {
      const name = this.#texts.getTranslation('approximate_prize_value');
      return { id: '', payment_options: [simulatedOption(lease.value, start_at, end_at, name)] };
    };
    this.#answer.ask({
      pause,
      ask: () =>
        this.#leases
          .calculateGuarantee(bondRequest(lease))
          .pipe(catchError((error: unknown) => (brokerIsOff(error) ? of(estimate()) : throwError(() => error)))),
      take: (quote) => this.#take(quote),
      fail: (error) => this.#refuse(error),
    });
  }

  /** If the insurer's answer has no known reason, shows the last offers, which can still be hired. */
  #refuse(error: unknown): void {
    this.#failure.set(this.#refusals.tell('bondQuote', error));
    const { last_quote } = this.#edits.details();
    if (last_quote && !refusalKey('bondQuote', error)) this.#take(last_quote);
  }

  /** Keeps the chosen way to pay if it is offered again. */
  #take(quote: GuaranteeQuote): void {
    const { id, payment_options: options } = quote;
    const chosen = this.#edits.details().payment_condition;
    const option = options.find(({ payment_condition }) => payment_condition === chosen) ?? options[0];
    this.#quote.set(quote);
    this.#edits.followDetails({ id: id || null, last_quote: id ? quote : null, ...(option && termsOf(option)) });
  }
}

const termsOf = ({ insurance_name: _, ...terms }: BrokerPaymentOption): Omit<BrokerPaymentOption, 'insurance_name'> =>
  terms;
