import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { MoneyAmountComponent } from '#financial/inputs/money-amount.component';
import { cashFlowBalances, isCashFlow, isFinance, type ReportView } from '../report-view';
import { reportWords } from './report-words';
import { financeCount, financeTotals, isBilled } from './tables/finance-lines';
import { totalsOf } from './tables/result-table';

interface Totals {
  quantity?: number;
  amounts: [name: string, amount: number][];
}

/** Shows the totals of a result. */
@Component({
  selector: 'report-totals',
  imports: [MoneyAmountComponent, TranslatePipe],
  template: `
    <dl>
      @let quantity = totals().quantity;
      @if (quantity !== undefined) {
        <div class="quantity">
          <dt>{{ 'quantity' | translate }}</dt>
          <dd>{{ words().count(quantity) }}</dd>
        </div>
      }
      @for (total of totals().amounts; track total[0]) {
        <div [class]="total[0]">
          <dt>{{ total[0] | translate }}</dt>
          <dd><money-amount plain [value]="total[1]" /></dd>
        </div>
      }
    </dl>
  `,
  styles: `
    dl {
      display: flex;
      flex-wrap: wrap;
      gap: 8px 40px;
      margin: 0;
    }
    dt {
      color: var(--ink-quiet);
      font-size: 12px;
      line-height: 16px;
    }
    dd {
      margin: 0;
      font-size: 20px;
      font-weight: 650;
      line-height: 28px;
      font-variant-numeric: tabular-nums;
    }
    @media (max-width: 719px) {
      dl {
        display: grid;
        grid-template-columns: 1fr 1fr;
        column-gap: 16px;
      }
      dd {
        font-size: 17px;
        line-height: 24px;
      }
    }
  `,
})
export class ReportTotalsComponent {
  readonly report = input.required<ReportView>();

  protected readonly words = reportWords();
  protected readonly totals = computed((): Totals => {
    const view = this.report();
    if (isCashFlow(view))
      // The last column holds the totals. Its final balance is shown as the result.
      return {
        amounts: cashFlowBalances
          .filter((name) => view.data[name])
          .map((name) => [name === 'final_balance' ? 'result' : name, view.data[name]!.flat().at(-1) ?? 0]),
      };
    if (isFinance(view)) {
      const told = ([name]: [string, number]): boolean => !isBilled(view) || /^(value$|management_fee)/.test(name);
      return { quantity: financeCount(view), amounts: Object.entries(financeTotals(view)).filter(told) };
    }
    const { quantTotal, valueTotal } = totalsOf(view);
    return { quantity: quantTotal, amounts: valueTotal === undefined ? [] : [['value', valueTotal]] };
  });
}
