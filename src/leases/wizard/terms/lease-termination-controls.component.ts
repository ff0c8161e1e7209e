import { Component, computed, inject, Injector, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { forkJoin, map, type Observable, of, switchMap } from 'rxjs';
import { addDays, type Day } from '#core/dates/day';
import { TranslateUtils } from '#core/language/translate-utils';
import { sumMoney } from '#core/money/money';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import type { Invoice } from '#invoices/invoice';
import { openOn } from '#invoices/invoice-amounts';
import { isOwed } from '#invoices/invoice-choices';
import { DayFieldComponent } from '#widgets/dates/day-field.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { InputValueCurrencyComponent } from '#widgets/fields/input-value-currency.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { wasBilledElsewhere } from '../../last-day';
import { isMonthly, type LeaseItem } from '../../lease-item';
import type { LeaseTermination, VacationRentalInstallment } from '../../lease';
import type { RescissionAnswer } from '../../lease-answers';
import { LeaseService } from '../../lease.service';
import { LeaseDraft } from '../lease-draft.service';
import { onChange } from '../on-change';
import { billedAfter, canBeCanceled, chargedAfter, itemsPaidAfter, withReceipts } from './after-end';
import { InstallmentRowsComponent } from './installment-rows.component';
import { MOST_INSTALLMENTS, owedAtEnd, terminationInstallments, totalOf } from './installments';
import { areCanceled, itemsAtEnd, withDifference } from './items-at-end';
import { LeaseEnding } from './lease-ending.service';
import { LeaseTerms } from './lease-terms.service';
import { TerminationItemsComponent } from './termination-items.component';

/** The end of a canceled lease: the day of moving out, and what the tenant still owes, in installments. */
@Component({
  selector: 'lease-termination-controls',
  imports: [
    FormSectionComponent,
    DayFieldComponent,
    InputFieldComponent,
    InputValueCurrencyComponent,
    InstallmentRowsComponent,
    SwitchFieldComponent,
    TerminationItemsComponent,
    TranslatePipe,
    ValueFormatPipe,
  ],
  templateUrl: './lease-termination-controls.component.html',
  styleUrl: '../../inputs/blocks.css',
})
export class LeaseTerminationControlsComponent {
  readonly #draft = inject(LeaseDraft);
  readonly #leases = inject(LeaseService);
  readonly #ending = inject(LeaseEnding);
  readonly #texts = inject(TranslateUtils);
  protected readonly calculation = inject(LeaseTerms).termination;

  protected readonly isStay = this.#draft.isVacationRental;
  protected readonly termination = computed(() => this.#draft.lease().termination);
  protected readonly withholds = computed(() => this.#draft.lease().irrf);
  protected readonly tomorrow = addDays(this.#draft.today(), 1);
  /** The move-out date of a lease that was canceled earlier, up to which it is billed. */
  readonly #settledTo = this.#draft.opened().status === 'canceled' ? this.termination().move_out_date : null;
  /** The invoices for the end of the lease are canceled, so it is billed again. */
  readonly #again = signal(false);
  readonly #billed = computed(() =>
    this.#again() ? [] : this.termination().installments.filter((part) => part.invoice_id),
  );
  readonly #open = computed(() => this.termination().installments.filter((part) => !part.invoice_id));
  /**
   * A lease that is being canceled now has days and items that are still to be billed; one that was canceled earlier
   * has the days by which its move-out date changes.
   */
  protected readonly calculates = computed(() => {
    const changes = this.#settledTo ? this.termination().move_out_date !== this.#settledTo : !this.#billed().length;
    return changes && !this.#draft.isVacationRental();
  });
  protected readonly installmentsAlreadyCreated = computed(() => this.#billed().length > 0 && !this.calculates());
  /** The server's answer, for the rent alone. */
  readonly #rent = signal<RescissionAnswer | undefined>(undefined);
  /** The first day that nothing has billed. */
  readonly #start = signal<Day | null>(null);
  /** The lease's invoices, if the user may read them. */
  readonly #invoices = signal<readonly Invoice[]>([]);
  /** A tenant who never moved in owes no items, and gets back what was paid for monthly ones. */
  protected readonly hasMovedIn = computed(
    () => (this.termination().move_out_date ?? '') >= this.#draft.lease().start_at.slice(0, 10),
  );
  protected readonly items = computed(() => {
    const { items } = this.#draft.lease();
    const { move_out_date: day, calculate_proportional_days: byDays } = this.termination();
    const start = this.#start();
    if (!start || !day) return [];
    const last = byDays ? this.#lastDay(day) : addDays(start, -1);
    const paid = itemsPaidAfter(this.#invoices(), items, last, start);
    const owed = itemsAtEnd(items, start, last, !!this.#settledTo && !this.#again(), paid);
    return this.hasMovedIn() ? owed : owed.filter(({ item }) => isMonthly(item));
  });
  protected readonly answer = computed(() => {
    const rent = this.#rent();
    return rent && { ...rent, items_value: sumMoney(this.items().map(({ owed }) => owed)) };
  });
  protected readonly failed = signal(false);
  /** Invoices that also cover days before the end. The user must correct them by hand instead of canceling them. */
  protected readonly toCorrect = signal<readonly { code: string | null; value: number }[]>([]);
  /** What the tenant hasn't paid yet, to know before money is paid back. */
  protected readonly unpaid = signal<readonly { code: string | null; value: number }[]>([]);
  /** The amount that the agency owes the tenant. */
  protected readonly owedBack = computed(() => {
    if (this.#settledTo && this.toCorrect().length) return 0;
    return Math.max(-(this.#owed() ?? 0), 0);
  });
  /** What the last invoice pays back to the tenant. */
  protected readonly refund = computed(() => Math.max(-totalOf(this.#open()), 0));
  /** What the user has to pay back by hand. */
  protected readonly owedByHand = computed(() => Math.max(sumMoney([this.owedBack(), -this.refund()]), 0));
  protected readonly total = computed(() =>
    totalOf(this.installmentsAlreadyCreated() ? this.termination().installments : this.#open()),
  );
  protected readonly count = signal<number | null>(this.termination().installments.length || 1);

  readonly #owed = computed(() => {
    const answer = this.answer();
    return answer && owedAtEnd(answer, this.termination().calculate_proportional_days);
  });
  /** Whether charges and credits need an invoice even if they add up to zero. */
  readonly #offsets = computed(() => this.items().some((item) => item.owed));
  /** The amount that the installments were last made for. */
  #proposed: number | undefined;
  /** Whether the invoices tell what the tenant has paid. The user may not be allowed to read them. */
  #knowsPayments = false;
  /** The tenant of a lease that ended earlier has moved out by the last billed day. */
  #lacksLastDay = this.#draft.opened().status === 'ended' && !this.termination().move_out_date;

  constructor() {
    if (!this.termination().move_out_date) {
      const [today, { end_at }] = [this.#draft.today(), this.#draft.lease()];
      // Guests have left by the end of their stay.
      const isStayOver = this.#draft.isVacationRental() && !!end_at && end_at < today;
      this.change({ move_out_date: isStayOver ? end_at.slice(0, 10) : today });
    }
    const asked = (): unknown => [this.termination().move_out_date, this.#draft.lease().next_invoice_start_at];
    onChange(asked, () => this.calculate(), inject(Injector));
    onChange(
      () => this.#owed(),
      () => this.#propose(),
      inject(Injector),
    );
    this.calculate();
  }

  protected change(changes: Partial<LeaseTermination>): void {
    this.#draft.change({ termination: { ...this.termination(), ...changes } });
  }

  protected setItems(items: LeaseItem[]): void {
    this.#draft.change({ items });
  }

  protected setTotal(total: number): void {
    this.#enter(total);
    this.split(total, this.#offsets());
  }

  protected setInstallments(installments: VacationRentalInstallment[]): void {
    this.#enter(totalOf(installments.filter((part) => !part.invoice_id)));
    this.change({ installments });
  }

  /** What the user adds to the total, or takes from it, becomes an item of its own. */
  #enter(total: number): void {
    const owed = this.#owed();
    if (owed === undefined || !this.hasMovedIn()) return;
    const description = this.#texts.getTranslation('termination_difference');
    this.#draft.change(({ items }) => ({
      items: withDifference(items, owed, total, description, this.#draft.today()),
    }));
    this.#proposed = this.#owed();
  }

  protected setCount(count: number | null): void {
    this.count.set(count && Math.min(count, MOST_INSTALLMENTS));
    if (this.total()) this.split(this.total());
  }

  /** See `terminationInstallments` for `offsets`. */
  protected split(total: number, offsets = false): void {
    const { move_out_date } = this.termination();
    const parts = terminationInstallments(total, this.count() || 1, move_out_date, this.#draft.today(), offsets);
    this.change({ installments: [...this.#billed(), ...parts] });
  }

  protected calculate(): void {
    const next = this.#draft.lease().next_invoice_start_at;
    if (this.#lacksLastDay && next) {
      this.#lacksLastDay = false;
      if (next <= this.#draft.today()) this.change({ move_out_date: addDays(next, -1) });
    }
    const lease = this.#draft.lease();
    const day = lease.termination.move_out_date;
    this.failed.set(false);
    if (this.#settledTo) return this.#calculateChange(this.#settledTo, day);
    if (!this.calculates() || !day || !lease.next_invoice_start_at) return this.calculation.cancel();
    const start = lease.next_invoice_start_at;
    this.calculation.ask({
      ask: () => forkJoin({ answer: this.#askRent(start, day), invoices: this.#ending.readInvoices() }),
      take: ({ answer, invoices }) => {
        this.#knowsPayments = !!invoices;
        const owed = (invoices ?? []).filter((one) => isOwed(one) && !canBeCanceled(one, day));
        this.toCorrect.set(
          billedAfter(owed, day).map((one) => ({ code: one.code, value: chargedAfter(one, lease.items, day) })),
        );
        this.unpaid.set(owed.map((one) => ({ code: one.code, value: openOn(one, this.#draft.today()).open })));
        this.#take(start, invoices ? withReceipts(answer, lease, invoices, day) : answer, invoices);
      },
      fail: () => this.failed.set(true),
    });
  }

  /** Calculates the time between the billed move-out date and the new one, or all if nothing stands that has billed it. */
  #calculateChange(settledTo: Day, day: Day | null): void {
    this.count.set(this.#open().length || 1);
    if (!this.calculates() || !day) {
      this.#rent.set(undefined);
      this.toCorrect.set([]);
      this.#again.set(false);
      this.#proposed = 0;
      const { installments } = this.#draft.opened().termination;
      if (this.termination().installments !== installments) this.change({ installments });
      return this.calculation.cancel();
    }
    const parts = this.#draft.opened().termination.installments.filter((part) => part.invoice_id);
    const startAfter = (invoices: readonly Invoice[] | undefined): Observable<Day> =>
      invoices && areCanceled(parts, invoices)
        ? this.#leases.calculateNextInvoice(this.#draft.lease()).pipe(map((next) => next.next_invoice_start_at))
        : of(addDays(settledTo, 1));
    this.calculation.ask({
      ask: () =>
        this.#ending.readInvoices().pipe(
          switchMap((invoices) => startAfter(invoices).pipe(map((start) => ({ start, invoices })))),
          switchMap((known) => this.#askRent(known.start, day).pipe(map((answer) => ({ ...known, answer })))),
        ),
      take: ({ start, invoices, answer }) => {
        this.#knowsPayments = !!invoices;
        this.#again.set(!!invoices && areCanceled(parts, invoices));
        const open = (invoices ?? []).find(
          (one) => parts.some((part) => part.invoice_id === one.invoice_id) && isOwed(one),
        );
        const monthly = this.#draft.lease().items.filter((item) => isMonthly(item));
        const items = itemsAtEnd(monthly, addDays(day, 1), addDays(start, -1)).map(({ owed }) => owed);
        const value = sumMoney([-answer.rental_value, ...items]);
        this.toCorrect.set(open && answer.rental_value < 0 ? [{ code: open.code, value }] : []);
        this.#take(start, answer, invoices);
      },
      fail: () => this.failed.set(true),
    });
  }

  #askRent(next_invoice_start_at: Day, day: Day): Observable<RescissionAnswer> {
    const lease = { ...this.#draft.lease(), items: [], next_invoice_start_at };
    return this.#leases.calculateProportionalDaysTermination(lease, this.#lastDay(day));
  }

  /** The last day to settle. A tenant who never moved in owes nothing for the time before the lease. */
  #lastDay(moveOut: Day): Day {
    const start = this.#draft.lease().start_at.slice(0, 10);
    return moveOut < start ? addDays(start, -1) : moveOut;
  }

  #take(start: Day, answer: RescissionAnswer, invoices: readonly Invoice[] = []): void {
    this.#start.set(start);
    this.#invoices.set(invoices);
    this.#rent.set(answer);
    this.#propose();
  }

  /** Splits what the tenant owes into installments, unless they already add up to it. */
  #propose(): void {
    const owed = this.#owed();
    if (owed === undefined || owed === this.#proposed) return;
    this.#proposed = owed;
    const { rental_value, items_value } = this.answer()!;
    // Rent that may not have been paid, or was paid elsewhere before the lease was registered, is paid back by hand.
    const isUnsure = rental_value < 0 && (!this.#knowsPayments || wasBilledElsewhere(this.#draft.lease()));
    const paidBack = isUnsure ? Math.min(items_value, 0) : -this.owedBack();
    const total = owed > 0 ? owed : paidBack;
    const offsets = !owed && this.#offsets();
    if (total !== totalOf(this.#open()) || offsets) this.split(total, offsets);
  }
}
