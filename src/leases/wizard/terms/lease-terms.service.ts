import { computed, inject, Injectable, Injector, signal } from '@angular/core';
import { readChoice } from '#core/choices/local-choices';
import { agencyLanguage } from '#core/choices/shared-choices';
import { type Day, readDay } from '#core/dates/day';
import { NoticeService } from '#core/notices/notice.service';
import { LatestAnswer } from '#core/requests/latest-answer';
import { pick } from '#core/utils/pick';
import type { Lease, ReadjustmentIndex, VacationRentalInstallment } from '../../lease';
import type { InstallmentsAnswer } from '../../lease-answers';
import type { LeaseType, VacationRentalReceiptMethod } from '../../lease-enums';
import { LeaseService } from '../../lease.service';
import { withIndex } from '../../readjustment-day';
import { withPrice } from '../../stay-installments';
import { LeaseDraft } from '../lease-draft.service';
import { onChange } from '../on-change';
import { insertInstallmentDescription, keepingWords, MOST_INSTALLMENTS } from './installments';
import { withKind } from './lease-kind';
import { isStayBilled, momentOf, timeOf, withDuration, withEnd, withNights } from './lease-term';

/** Debounce in milliseconds. */
const VALUE_PAUSE = 850;
const COUNT_PAUSE = 300;

/** Asks the server for the lease's dates and a stay's installments while the user fills in the first step. */
@Injectable()
export class LeaseTerms {
  readonly #draft = inject(LeaseDraft);
  readonly #leases = inject(LeaseService);
  readonly #notices = inject(NoticeService);
  readonly #injector = inject(Injector);
  readonly #dates = new LatestAnswer();
  readonly #installments = new LatestAnswer();
  readonly #amount = signal<number | null>(1);
  #usualIndex?: ReadjustmentIndex;
  #lookAtPrice?: () => void;
  /** What the due dates of the installments follow from. Another price keeps the dates that were agreed. */
  #datedBy = '';
  readonly #totals = new Map<string, number>();
  /** The lease before the user began to type this day. If a wrong day is corrected, the others follow as if it had never been typed. */
  #before?: { typed: 'start_at' | 'end_at'; lease: Lease };
  /** The installments as the user has edited them. Their days and descriptions stay while the price changes. */
  #typed: readonly VacationRentalInstallment[] = [];

  /** The number of installments; null while the field is empty. */
  readonly installmentsAmount = this.#amount.asReadonly();
  readonly installmentsLoading = this.#installments.pending;
  /** Calculates what the tenant owes at the end. `LeaseTerminationControlsComponent` asks for it. */
  readonly termination = new LatestAnswer();
  readonly calculating = computed(() =>
    [this.#dates, this.#installments, this.termination].some((one) => one.pending()),
  );

  start(): void {
    const { lease, isVacationRental, isNew } = this.#draft;
    const { installments } = lease().vacation_rental_receipt_option;
    this.#amount.set(installments.length || 1);
    if (!isNew()) this.#datedBy = this.#datesOf(lease());
    if (isNew() && !isVacationRental()) this.calculateLeaseEndDate();
    if (!installments.length) this.calculateInstallments();
    const price = (): unknown => [isVacationRental(), lease().value];
    this.#lookAtPrice = onChange(price, () => this.calculateInstallments(VALUE_PAUSE), this.#injector);
    const stay = (): unknown => [lease().start_at, lease().end_at];
    onChange(stay, () => isVacationRental() && this.#describeInstallments(), this.#injector);
  }

  async settled(): Promise<void> {
    await this.#dates.settled();
    this.#lookAtPrice?.();
    await this.#installments.settled();
  }

  setLeaseType(type: LeaseType): void {
    const wasStay = this.#draft.isVacationRental();
    this.#before = undefined;
    this.#draft.change((lease) => withKind(lease, type, this.#draft.rentalParams()));
    if (wasStay === this.#draft.isVacationRental()) return;
    if (wasStay && this.#usualIndex) this.#draft.change({ annual_readjustment: this.#usualIndex });
    this.#amount.set(1);
    this.calculateLeaseEndDate();
  }

  /** Sets the agency's usual index on a new lease, unless the user has already chosen one. */
  takeUsualIndex(index: ReadjustmentIndex): void {
    const first = !this.#usualIndex;
    this.#usualIndex = index;
    if (first && this.#draft.isNew() && !this.#draft.isVacationRental())
      this.#draft.follow(({ annual_readjustment: chosen }) => ({ annual_readjustment: chosen.db_id ? chosen : index }));
  }

  setIndex(annual_readjustment: ReadjustmentIndex): void {
    this.#draft.change((lease) => withIndex(lease, annual_readjustment, this.#draft.today()));
  }

  /** If guests come on another day than agreed, they still leave on theirs. */
  setStart(day: Day | null): void {
    const { end_at, duration } = this.#beforeTyping('start_at');
    const end = readDay(end_at);
    this.#draft.change((lease) => this.#startingAt(lease, day));
    if (!this.#draft.isNew() && this.#draft.isVacationRental() && day && day < (end ?? '')) {
      this.#dates.cancel();
      return this.#changeNights((lease) => withEnd(lease, momentOf(end, timeOf(lease.end_at))));
    }
    this.#changeNights((lease) => withDuration(lease, duration));
    this.calculateLeaseEndDate();
  }

  setDuration(duration: number | null): void {
    this.#before = undefined;
    this.#changeNights((lease) => withDuration(lease, duration ?? 0));
    this.calculateLeaseEndDate(COUNT_PAUSE);
  }

  setDurationType(duration_type: string): void {
    this.#before = undefined;
    this.#draft.change({ duration_type });
    this.calculateLeaseEndDate();
  }

  /** If the new end is before the start, moves the start too, unless the lease has invoices. */
  setEnd(day: Day | null): void {
    const { start_at: start, duration, last_annual_readjustment_at } = this.#beforeTyping('end_at');
    this.#dates.cancel();
    if (readDay(this.#draft.lease().start_at) !== readDay(start)) {
      this.#draft.change((lease) => this.#startingAt(lease, readDay(start)));
      // The start of a new lease sets this day, but the user may have typed another one.
      if (this.#draft.isNew()) this.#draft.change({ last_annual_readjustment_at });
    }
    this.#changeNights((lease) => withDuration(lease, duration));
    this.#changeNights((lease) => withEnd(lease, momentOf(day, timeOf(lease.end_at))));
    const { start_at, has_invoice } = this.#draft.lease();
    if (day && !has_invoice && day < (readDay(start_at) ?? '9')) this.calculateLeaseStartDate(day);
  }

  setTime(field: 'start_at' | 'end_at', time: string): void {
    this.#draft.change((lease) => ({ [field]: momentOf(readDay(lease[field]), time) }));
  }

  calculateLeaseEndDate(pause = 0): void {
    const { start_at, duration, duration_type } = this.#draft.lease();
    const start = readDay(start_at);
    if (!start || !duration) return this.#dates.cancel();
    this.#dates.ask({
      pause,
      ask: () => this.#leases.calculateEndDate(start, duration, duration_type),
      take: ({ end_at }) => this.#draft.follow((lease) => this.#endingAt(lease, end_at)),
      fail: () => this.#notices.error('calculate_end_date_error'),
    });
  }

  calculateLeaseStartDate(end: Day): void {
    const { duration, duration_type } = this.#draft.lease();
    if (!duration) return;
    this.#dates.ask({
      ask: () => this.#leases.calculateStartAt(duration, end, duration_type),
      take: ({ start_at }) => this.#draft.follow((lease) => this.#startingAt(lease, start_at)),
      fail: () => this.#notices.error('calculate_duration_error'),
    });
  }

  setMethod(method: VacationRentalReceiptMethod): void {
    this.#amount.update((amount) => amount || 1);
    this.#changeMethod(method);
    this.calculateInstallments();
  }

  setInstallmentsAmount(amount: number | null): void {
    this.#amount.set(amount && Math.min(amount, MOST_INSTALLMENTS));
    this.#changeMethod('installments');
    this.calculateInstallments(COUNT_PAUSE);
  }

  setDueDay(due_day: string): void {
    this.#draft.change({ due_day });
    this.calculateInstallments();
  }

  calculateInstallments(pause = 0): void {
    const lease = this.#draft.lease();
    if (!this.#draft.isVacationRental() || !lease.value) return this.#installments.cancel();
    if (isStayBilled(lease)) {
      this.#draft.follow((stay) => this.#withPrice(stay));
      return this.#describeInstallments();
    }
    const { method } = lease.vacation_rental_receipt_option;
    const amount = method === 'in_cash' ? 1 : this.#amount() || 1;
    this.#installments.ask({
      pause,
      ask: () => this.#leases.calculateVacationRentalInstallments(lease.due_day, method, lease.value, amount),
      take: (answer) => this.#takeInstallments(answer),
      fail: () => this.#notices.error('calculate_installments_error'),
    });
  }

  setInstallments(installments: VacationRentalInstallment[]): void {
    this.#typed = installments;
    this.#draft.change(({ vacation_rental_receipt_option: option }) => ({
      vacation_rental_receipt_option: { ...option, installments },
    }));
  }

  #beforeTyping(typed: 'start_at' | 'end_at'): Lease {
    if (this.#before?.typed !== typed) this.#before = { typed, lease: this.#draft.lease() };
    return this.#before.lease;
  }

  #changeNights(change: (lease: Lease) => Partial<Lease>): void {
    this.#draft.change((lease) => withNights(lease, change(lease), this.#totals));
  }

  /** Starts from the stored installments: those of a price that was typed only for a moment may be lower, and the rest billed again. */
  #withPrice({ value, vacation_rental_receipt_option: option }: Lease): Partial<Lease> {
    const { value: price, vacation_rental_receipt_option: known } = this.#draft.known();
    const parts = value === price ? known.installments : withPrice(known.installments, value, this.#draft.today());
    const installments = parts.map((part, i) => {
      const typed = part.invoice_id ? undefined : this.#typed[i];
      return typed ? { ...part, ...pick(typed, ['due_date', 'description']) } : part;
    });
    return { vacation_rental_receipt_option: { ...option, installments } };
  }

  #datesOf({ due_day, vacation_rental_receipt_option: { method } }: Lease): string {
    return [due_day, method, this.#amount()].join();
  }

  #changeMethod(method: VacationRentalReceiptMethod): void {
    this.#draft.change(({ vacation_rental_receipt_option: option }) => ({
      vacation_rental_receipt_option: { ...option, method },
    }));
  }

  #takeInstallments({ method, installments }: InstallmentsAnswer): void {
    this.#draft.follow((lease) => {
      const datedBy = this.#datesOf(lease);
      const before = lease.vacation_rental_receipt_option.installments;
      const parts = keepingWords(installments, before, datedBy === this.#datedBy);
      this.#datedBy = datedBy;
      return { vacation_rental_receipt_option: { method, installments: parts } };
    });
    this.#describeInstallments();
  }

  #describeInstallments(): void {
    this.#draft.follow((lease) => {
      const { vacation_rental_receipt_option: option } = lease;
      const installments = insertInstallmentDescription(option.installments, lease, readChoice(agencyLanguage));
      return { vacation_rental_receipt_option: { ...option, installments } };
    });
  }

  /** The guarantee of a new lease ends with it, unless the user has chosen another day. */
  #endingAt({ end_at: before, guarantee }: Lease, day: Day): Partial<Lease> {
    const follows = this.#draft.isNew() && guarantee.end_at === readDay(before);
    return { end_at: momentOf(day, timeOf(before)), ...(follows && { guarantee: { ...guarantee, end_at: day } }) };
  }

  /**
   * The first readjustment of a new lease is counted from its start. The guarantee starts with the lease, too, unless the
   * user has chosen another day.
   */
  #startingAt(lease: Lease, day: Day | null): Partial<Lease> {
    const start_at = momentOf(day, timeOf(lease.start_at));
    if (!day || !this.#draft.isNew()) return { start_at };
    // While the user types a day, the lease has no start.
    const { guarantee, last_annual_readjustment_at: before } = lease;
    const follows = guarantee.start_at === before && { guarantee: { ...guarantee, start_at: day } };
    return { start_at, last_annual_readjustment_at: day, ...follows };
  }
}
