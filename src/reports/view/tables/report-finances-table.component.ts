import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { inCase } from '#core/texts/text-case';
import { DataTableComponent } from '#widgets/table/data-table.component';
import { type TableColumn, valueIn } from '#widgets/table/table-columns';
import { TableCellDirective } from '#widgets/table/table-templates';
import type { FinanceReport } from '../../report-view';
import { ReportRecords } from '../report-records.service';
import { reportWords, type ScreenWords } from '../report-words';
import { columnLook } from './column-look';
import { financeCell, type FinanceLine, financeLines, financeTotals, groupText, isBilled } from './finance-lines';

/** Below a subtotal of leases or contracts, an extra line shows their `fees`. */
type Line = FinanceLine & { index: number; fees?: string };

const RECEIPTS = 'Contas a Receber (Recebimentos)';
const FEES = ['management_fee', 'management_fee_with_items'];

/** The result of a report on money: its records by group, with subtotals and the total. */
@Component({
  selector: 'report-finances-table',
  imports: [DataTableComponent, TableCellDirective, TranslatePipe],
  template: `
    <data-table
      [label]="report().title"
      [rows]="lines()"
      [columns]="columns()"
      [key]="indexOf"
      [heading]="heading()"
      [strong]="isSubtotal"
      [across]="feesOf"
      [rowClass]="classOf()"
      [opens]="opens()"
      [inPage]="inPage()"
      (opened)="openDetails($event)"
    >
      <ng-container *tableCell="let line of lines(); named: marked(); let column = column">
        @if (isPaid(line)) {
          <i class="icon item-paid" role="img" [title]="'paid' | translate" [attr.aria-label]="'paid' | translate"
            >done</i
          >
        }
        {{ valueIn(line, column) }}
      </ng-container>
    </data-table>
    @if (note(); as key) {
      <p>* {{ key | translate }}</p>
    }
    @if (report().without_canceled) {
      <p>{{ 'report_finances_without_canceled' | translate }}</p>
    }
  `,
  styleUrl: './tables.css',
  styles: `
    .item-paid {
      color: var(--good);
      font-size: 16px;
      vertical-align: -3px;
    }
    p {
      margin: 0;
      padding: 8px 12px;
      color: var(--ink-quiet);
      font-size: 12px;
      line-height: 16px;
    }
  `,
  host: { '[class.in-page]': 'inPage()' },
})
export class ReportFinancesTableComponent {
  readonly report = input.required<FinanceReport>();
  /** Opened through a public link: records can't be opened. */
  readonly shared = input(false);
  readonly inPage = input(false, { transform: booleanAttribute });
  /** Emits after a record was changed in a dialog above the report. */
  readonly changed = output();

  readonly #records = inject(ReportRecords);
  readonly #words = reportWords();

  protected readonly valueIn = valueIn;
  protected readonly opens = computed(() => !this.shared() && this.#records.opens(this.report().source));
  protected readonly lines = computed((): Line[] => {
    const [view, { text, amount }] = [this.report(), this.#words()];
    const fees = (totals: Record<string, number>): string =>
      FEES.map((name) => `${text(name)}: ${amount(totals[name] ?? 0)}`).join(' · ');
    return financeLines(view)
      .flatMap((line) => ('totals' in line && isBilled(view) ? [line, { ...line, fees: fees(line.totals) }] : [line]))
      .map((line, index) => ({ ...line, index }));
  });
  protected readonly columns = computed(() => {
    const [view, words] = [this.report(), this.#words()];
    const totals = financeTotals(view);
    const looks = view.group_labels.map((field, _, all) => columnLook(field, all));
    // The word "subtotal" stands in the column of the record's name.
    const named = Math.max(
      0,
      looks.findIndex(({ onPhone }) => onPhone === 'title'),
    );
    return view.group_labels.map((field, at): TableColumn<Line> => {
      const { name } = field;
      const value = (line: Line): string => {
        const cell = 'item' in line ? financeCell(view, line.item, field, words) : line.totals[name];
        if (cell === undefined) return at === named ? words.text('subscription_subtotal') : '';
        return typeof cell === 'number' ? words.amount(cell) : cell;
      };
      return {
        ...looks[at]!,
        heading: headingOf(name, view.title, words) + (name === 'total_value' ? '*' : ''),
        value,
        // Amounts are narrower here, because they have no currency symbol.
        ...(field.value_type === 'currency' && { width: 128 }),
        ...(field.value_type === 'date' && { format: 'date' }),
        ...(name in totals && { total: words.amount(totals[name]!) }),
      };
    });
  });
  protected readonly heading = computed(() => {
    const [view, words] = [this.report(), this.#words()];
    if (!view.group_by) return undefined;
    const texts = new Map(
      Object.keys(view.values).map((group) => [group, inCase(groupText(view, group, words), 'titlecase')]),
    );
    return (line: Line): string => texts.get(line.group) ?? '';
  });
  /** Invoices already show a status, so they need no mark. */
  protected readonly marked = computed(() => (this.report().source === 'invoices' ? [] : ['total_value']));
  protected readonly note = computed(() => {
    const { source, group_labels } = this.report();
    if (!group_labels.some(({ name }) => name === 'total_value')) return '';
    return source === 'invoices' ? 'report_finances_include_items' : 'report_finances_only_paid';
  });
  protected readonly classOf = computed(() => {
    const opens = this.opens();
    return (line: Line): string => ('totals' in line ? 'subtotal not-clickable' : opens ? 'clickable' : '');
  });
  protected readonly indexOf = (line: Line): number => line.index;
  protected readonly feesOf = (line: Line): string | undefined => line.fees;
  protected readonly isSubtotal = (line: Line): boolean => 'totals' in line && !line.fees;
  protected readonly isPaid = (line: Line): boolean => 'item' in line && line.item.paid;

  protected async openDetails(line: Line): Promise<void> {
    if (!this.opens() || !('item' in line)) return;
    const view = this.report();
    const key = isBilled(view) ? line.item.code : line.item.db_id;
    if (key && (await this.#records.open(view.source, key))) this.changed.emit();
  }
}

function headingOf(name: string, title: string, { text, heading }: ScreenWords): string {
  if (name === 'due_date') return heading('maturity');
  if (name === 'paid_at') return title === RECEIPTS ? text('receipt') : heading('subscription_payment');
  return heading(name);
}
