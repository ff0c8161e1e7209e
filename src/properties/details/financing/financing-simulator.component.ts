/*
 * Calculates a loan's installments while the user edits its terms. Data flows one way: the form
 * writes to #terms, loan turns valid terms into an amount, plans runs repayment once per system,
 * and chart thins the installments out for display. As soon as a field is invalid loan is
 * undefined, and plans and chart become empty instead of showing wrong numbers.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { form, FormField, validate } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { percentOf, sumMoney } from '#core/money/money';
import { ChartViewComponent } from '#widgets/charts/chart-view.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { unless } from '#widgets/forms/unless';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { PropertyPrices } from '../../inputs/property-prices.service';
import { type AmortizationSystem, repayment } from './financing';

/**
 * Null stands for an emptied field, which is why the rules below treat it apart from 0.
 */
type Terms = Record<'value' | 'downPayment' | 'months' | 'yearlyRate', number | null>;

const SYSTEMS: readonly AmortizationSystem[] = ['SAC', 'Price'];
/** Preset values of a typical home loan. */
const USUAL = { downPaymentPercent: 20, months: 360, yearlyRate: 11 };
const MOST_MONTHS = 420;

/** Calculates the installments of a home loan, by both amortization systems. */
@Component({
  selector: 'financing-simulator',
  imports: [ChartViewComponent, FormField, InputFieldComponent, PageHeaderComponent, TranslatePipe],
  templateUrl: './financing-simulator.component.html',
  styleUrl: './financing-simulator.component.css',
})
export class FinancingSimulatorComponent {
  readonly saleValue = input(0);

  protected readonly prices = inject(PropertyPrices);
  /**
   * Can be edited by the form, but starts again from the presets when saleValue changes. A price
   * of 500,000 gives a down payment of 100,000.
   */
  readonly #terms = linkedSignal((): Terms => ({
    value: this.saleValue(),
    downPayment: percentOf(this.saleValue(), USUAL.downPaymentPercent),
    months: USUAL.months,
    yearlyRate: USUAL.yearlyRate,
  }));
  protected readonly terms = form(this.#terms, (path) => {
    validate(path.value, ({ value }) => unless(!!value(), 'field_required'));
    // An empty down payment counts as 0. Without a price the limit is Infinity, so the user sees
    // the error at the price and not a second one here.
    validate(path.downPayment, ({ value, valueOf }) =>
      unless((value() ?? 0) < (valueOf(path.value) || Infinity), 'financing_down_payment_invalid'),
    );
    // Empty and 0 fail, as repayment divides by the months; 420 still passes and 421 doesn't.
    validate(path.months, ({ value }) => unless(!!value() && value()! <= MOST_MONTHS, 'financing_months_invalid'));
    // A rate of 0 is allowed, for repayment then splits the amount evenly; just an empty field
    // fails.
    validate(path.yearlyRate, ({ value }) => unless(value() !== null, 'field_required'));
  });

  protected readonly loan = computed(() => {
    const { value, downPayment, months, yearlyRate } = this.#terms();
    // Past this check months and yearlyRate can't be null, which the assertions below rely on.
    if (this.terms().invalid()) return undefined;
    return { amount: sumMoney([value, -(downPayment ?? 0)]), months: months!, yearlyRate: yearlyRate! };
  });
  protected readonly plans = computed(() => {
    const loan = this.loan();
    return loan ? SYSTEMS.map((system) => ({ system, ...repayment(loan, system) })) : [];
  });
  /** The first installment of each year, and the last one of all. */
  protected readonly chart = computed(() => {
    const months = this.loan()?.months ?? 0;
    // With 30 months this keeps the indexes 0, 12, 24 and 29, labelled 1, 13, 25 and 30. With 25
    // the last month is also the start of a year and still appears once.
    const shown = Array.from({ length: months }, (_, month) => month).filter(
      (month) => month % 12 === 0 || month === months - 1,
    );
    return {
      labels: shown.map((month) => String(month + 1)),
      series: this.plans().map(({ system, installments }) => ({
        label: system,
        data: shown.map((month) => installments[month]!),
      })),
    };
  });
}
