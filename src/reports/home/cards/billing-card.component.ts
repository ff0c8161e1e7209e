/*
 * Shows the billing of a series of months as a chart, with the figures of one selected month.
 * cardData reads the months for the current showAll value, and the computed signals derive labels,
 * series and totals from them. The selection is kept in #chosen as a month or a place, and `at`
 * turns it into an index into the current billings. That index both marks the point in the chart
 * and picks the month for the figures, so the two can't drift apart.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { hasProperties } from '#core/agency/has-properties';
import { Dates } from '#core/dates/dates.service';
import type { Day } from '#core/dates/day';
import { TranslateUtils } from '#core/language/translate-utils';
import { sumMoney } from '#core/money/money';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import type { ChartSeries } from '#widgets/charts/chart';
import { ChartViewComponent } from '#widgets/charts/chart-view.component';
import type { UserBilling } from '../../dashboard-answers';
import { UserBillingService } from '../../user-billing.service';
import { cardData } from '../card-data';
import { mayRead } from '../dashboard-items';
import { HomeCardComponent } from '../home-card.component';
import { CardEmptyComponent } from './parts/card-empty.component';
import { ShowAllCard } from './parts/show-all-card';
import { ShowAllToggleComponent } from './parts/show-all-toggle.component';

/**
 * Sales and rent together; the commission is not part of it.
 */
const totalOf = ({ total_sale, total_rent }: UserBilling): number => sumMoney([total_sale, total_rent]);

/** The won deals of each month, and the figures of the selected month. */
@Component({
  selector: 'billing-card',
  imports: [
    CardEmptyComponent,
    ChartViewComponent,
    HomeCardComponent,
    LocalizedDatePipe,
    ShowAllToggleComponent,
    TranslatePipe,
    ValueFormatPipe,
  ],
  templateUrl: './billing-card.component.html',
  styleUrl: './cards.css',
  styles: `
    .months {
      display: flex;
      align-items: center;
    }
    .selected-chart {
      min-inline-size: 64px;
      font-size: 13px;
      font-weight: 550;
      text-align: center;
    }
    .icon-button:disabled {
      opacity: 0.35;
    }
    .figures {
      flex: none;
      block-size: 164px;
      padding: 12px 16px 0;
    }
    dl {
      display: grid;
      grid-template-columns: 1fr 1fr;
      gap: 12px;
      margin-block-end: 8px;
    }
    dd {
      font-size: 14px;
      font-weight: 600;
      line-height: 20px;
      white-space: nowrap;
    }
    .main dd {
      color: var(--good);
      font-size: 16px;
      font-weight: 700;
      line-height: 24px;
    }
    .prevision dd {
      color: var(--ink-second);
      line-height: 24px;
    }
    hr {
      margin: 0 0 8px;
      border: 0;
      border-block-start: 1px dashed var(--line);
    }
  `,
})
export class BillingCardComponent extends ShowAllCard {
  protected readonly hasProperties = hasProperties;
  readonly accountType = input('');

  readonly #service = inject(UserBillingService);
  readonly #dates = inject(Dates);
  readonly #texts = inject(TranslateUtils);
  /**
   * showAll is the question: its value reaches the service as `all`. False is an answerable
   * question too; only undefined would hold the reading back.
   */
  protected readonly data = cardData((all) => this.#service.getUserBilling(all), this.showAll);
  protected readonly seesOthers = computed(() => mayRead(this.rules(), 'deal', 'other'));
  protected readonly billings = computed(() => this.data.value()?.billings ?? []);
  /**
   * One month with an amount, a new deal or a prevision is enough. If all of these are zero in all
   * months, or there are no months, currentbilling stays undefined.
   */
  protected readonly showChart = computed(() =>
    this.billings().some((one) => totalOf(one) || one.new_deals || one.month_prevision),
  );

  /**
   * The chosen month, or its place if the figures have no months. Undefined selects the current month, also after the
   * month has changed.
   */
  readonly #chosen = signal<Day | number | undefined>(undefined);
  /**
   * Nothing matches an undefined choice, so findIndex gives -1 and the last month is taken: index
   * 11 of 12. The same happens when a chosen month is no longer among the figures. Without any
   * billings the result is -1.
   */
  protected readonly at = computed(() => {
    const place = this.billings().findIndex(({ month }, index) => (month ?? index) === this.#chosen());
    return place < 0 ? this.billings().length - 1 : place;
  });
  protected readonly currentbilling = computed(() => (this.showChart() ? this.billings()[this.at()] : undefined));
  protected readonly totalOf = totalOf;
  /**
   * Some languages abbreviate months with a dot, so "jan." becomes "jan".
   */
  protected readonly labels = computed(() =>
    this.billings().map(({ month }) => this.#dates.format(month, 'MMM').replace('.', '')),
  );
  protected readonly series = computed((): ChartSeries[] => [
    {
      label: this.#texts.getTranslation('total_billing'),
      data: this.billings().map(totalOf),
      color: 'var(--good)',
      filled: true,
      marked: this.at(),
    },
  ]);

  protected choose(place: number): void {
    // The last place is stored as undefined, so the selection moves on when a reload appends a
    // month. Of 12 months, choose(11) stores undefined, while choose(3) stores that entry's month,
    // or 3 if it has none. A stored month is found again even if its place has shifted.
    const isRunning = place === this.billings().length - 1;
    this.#chosen.set(isRunning ? undefined : (this.billings()[place]?.month ?? place));
  }
}
