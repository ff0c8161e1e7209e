/*
 * Shows the totals of a table report above or beside its other parts as a short list. The figures
 * come from totalsOf and are worked out again when the report input changes; the words format the
 * count, and a separate component formats the money.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { MoneyAmountComponent } from '#financial/inputs/money-amount.component';
import type { TableReport } from '../report-view';
import { reportWords } from './report-words';
import { totalsOf } from './tables/result-table';

/** The number of records in a result, and the value of its deals. */
@Component({
  selector: 'report-totals',
  imports: [MoneyAmountComponent, TranslatePipe],
  template: `
    <dl>
      <div class="quantity">
        <dt>{{ 'quantity' | translate }}</dt>
        <dd>{{ words().count(totals().quantTotal) }}</dd>
      </div>
      @let value = totals().valueTotal;
      @if (value !== undefined) {
        <div class="value">
          <dt>{{ 'value' | translate }}</dt>
          <dd><money-amount plain [value]="value" /></dd>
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
  readonly report = input.required<TableReport>();

  protected readonly words = reportWords();
  /**
   * A valueTotal of undefined, as for a conversion, hides the value block. A total of 0 still
   * shows, because the template compares with undefined instead of testing for a truthy value.
   */
  protected readonly totals = computed(() => totalsOf(this.report()));
}
