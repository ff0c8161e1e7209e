import { Component, computed, inject, Injector, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { forkJoin } from 'rxjs';
import { addDays, type Day } from '#core/dates/day';
import { toCents } from '#core/money/money';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { isOwed } from '#invoices/invoice-choices';
import { InputDatePickerComponent } from '#widgets/dates/input-date-picker.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { InputValueCurrencyComponent } from '#widgets/fields/input-value-currency.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { isKept } from '../../inputs/items/item-rules';
import type { LeaseTermination } from '../../lease';
import type { RescissionAnswer } from '../../lease-answers';
import { LeaseService } from '../../lease.service';
import { isWithholding } from '../../lease-item';
import { LeaseDraft } from '../lease-draft.service';
import { onChange } from '../on-change';
import { billedAfter, canBeCanceled, rentAfter, withReceipts } from './after-end';
import { InstallmentRowsComponent } from './installment-rows.component';
import { MOST_INSTALLMENTS, owedAtEnd, terminationInstallments, totalOf } from './installments';
import { LeaseEnding } from './lease-ending.service';
import { LeaseTerms } from './lease-terms.service';

/** The end of a canceled lease: the day of moving out, and what the tenant still owes, in installments. */
@Component({
  selector: 'lease-termination-controls',
  imports: [
    FormSectionComponent,
    InputDatePickerComponent,
    InputFieldComponent,
    InputValueCurrencyComponent,
    InstallmentRowsComponent,
    SwitchFieldComponent,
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
  protected readonly calculation = inject(LeaseTerms).termination;

  protected readonly termination = computed(() => this.#draft.lease().termination);
  protected readonly tomorrow = addDays(this.#draft.today(), 1);
  /** The move-out date of a lease that was canceled earlier, up to which it is billed. */
  readonly #settledTo = this.#draft.opened().status === 'canceled' ? this.termination().move_out_date : null;
  readonly #billed = computed(() => this.termination().installments.filter((part) => part.invoice_id));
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
  protected readonly answer = signal<RescissionAnswer | undefined>(undefined);
  protected readonly failed = signal(false);
  /** Invoices that also cover days before the end. The user must correct them by hand instead of canceling them. */
  protected readonly toCorrect = signal<readonly { code: string | null; value: number }[]>([]);
  /** The amount that the agency owes the tenant. Shown as a text, because invoices can't be negative. */
  protected readonly owedBack = computed(() => {
    const answer = this.answer();
    if (this.#settledTo && this.toCorrect().length) return 0;
    return answer && Math.max(-owedAtEnd(answer, this.termination().calculate_proportional_days), 0);
  });
  protected readonly total = computed(() =>
    totalOf(this.installmentsAlreadyCreated() ? this.termination().installments : this.#open()),
  );
  protected readonly count = signal<number | null>(this.termination().installments.length || 1);

  /** Items that the tenant still owes. Withheld tax and discounts for paying in time end with the rent. */
  readonly #items = computed(() =>
    this.#draft.lease().items.filter((item) => isKept(item) && !isWithholding(item) && !item.until_due_date),
  );
  #proposed = totalOf(this.#open());
  /** The tenant of a lease that ended earlier has moved out by the last billed day. */
  #lacksLastDay = this.#draft.opened().status === 'ended' && !this.termination().move_out_date;

  constructor() {
    if (!this.termination().move_out_date) {
      const [today, { end_at }] = [this.#draft.today(), this.#draft.lease()];
      // Guests have left by the end of their stay.
      const isStayOver = this.#draft.isVacationRental() && !!end_at && end_at < today;
      this.change({ move_out_date: isStayOver ? end_at.slice(0, 10) : today });
    }
    const asked = (): unknown => [
      this.termination().move_out_date,
      this.#draft.lease().next_invoice_start_at,
      this.#items(),
    ];
    onChange(asked, () => this.calculate(), inject(Injector));
    this.calculate();
  }

  protected change(changes: Partial<LeaseTermination>): void {
    this.#draft.change({ termination: { ...this.termination(), ...changes } });
  }

  protected setProportionalDays(calculate_proportional_days: boolean): void {
    this.change({ calculate_proportional_days });
    this.#propose();
  }

  protected setCount(count: number | null): void {
    this.count.set(count && Math.min(count, MOST_INSTALLMENTS));
    this.split(this.total());
  }

  protected split(total: number): void {
    const { move_out_date } = this.termination();
    const parts = terminationInstallments(total, this.count() || 1, move_out_date, this.#draft.today());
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
    // A tenant who never moved in owes no items, and nothing for the time before the lease.
    const isIn = day >= lease.start_at;
    const items = isIn ? this.#items() : [];
    this.calculation.ask({
      ask: () =>
        forkJoin({
          answer: this.#leases.calculateProportionalDaysTermination(
            { ...lease, items },
            isIn ? day : addDays(lease.start_at, -1),
          ),
          invoices: this.#ending.readInvoices(),
        }),
      take: ({ answer, invoices }) => {
        this.answer.set(invoices ? withReceipts(answer, lease, invoices, day) : answer);
        const open = billedAfter(invoices ?? [], day).filter((one) => isOwed(one) && !canBeCanceled(one, day));
        this.toCorrect.set(open.map((one) => ({ code: one.code, value: rentAfter(one, day, lease.value) })));
        this.#propose();
      },
      fail: () => this.failed.set(true),
    });
  }

  /** Calculates the rent for the days between the billed move-out date and the new one. */
  #calculateChange(settledTo: Day, day: Day | null): void {
    this.count.set(this.#open().length || 1);
    if (!this.calculates() || !day) {
      this.answer.set(undefined);
      this.toCorrect.set([]);
      this.#proposed = 0;
      if (this.#open().length) this.change({ installments: this.#billed() });
      return this.calculation.cancel();
    }
    const lease = { ...this.#draft.lease(), items: [], next_invoice_start_at: addDays(settledTo, 1) };
    const last = this.#billed().map((part) => part.invoice_id);
    this.calculation.ask({
      ask: () =>
        forkJoin({
          answer: this.#leases.calculateProportionalDaysTermination(lease, day),
          invoices: this.#ending.readInvoices(),
        }),
      take: ({ answer, invoices }) => {
        this.answer.set(answer);
        const open = (invoices ?? []).find((one) => last.includes(one.invoice_id) && isOwed(one));
        this.toCorrect.set(open && answer.rental_value < 0 ? [{ code: open.code, value: -answer.rental_value }] : []);
        this.#propose();
      },
      fail: () => this.failed.set(true),
    });
  }

  /** Splits what the tenant owes into installments. Keeps the amount that the user has added, such as a fine. */
  #propose(): void {
    const answer = this.answer();
    if (!answer) return;
    const added = totalOf(this.#open()) - this.#proposed;
    this.#proposed = Math.max(owedAtEnd(answer, this.termination().calculate_proportional_days), 0);
    this.split(toCents(Math.max(this.#proposed + added, 0)));
  }
}
