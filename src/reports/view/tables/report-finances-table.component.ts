/*
 * Shows a report on money as a table of records, with subtotals when it is grouped, a total, and
 * notes below. `financeLines` supplies records and subtotals, to which `lines` adds repeated
 * headings and lines of fees. Each column then derives its text from the kind of line it is given,
 * and the class, emphasis and click handlers tell the kinds apart by the same properties: `heads`,
 * `totals`, `item` and `fees`. A new kind of line must therefore be handled in all of them.
 * Opening a record can end in `changed`, which tells the parent that the data was edited.
 */
import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { inCase } from '#core/texts/text-case';
import { hasProperties } from '#core/agency/has-properties';
import { ScreenType, screenType } from '#core/environment/screen-type';
import { getAccountType } from '#core/user/current-agency';
import { DataTableComponent } from '#widgets/table/data-table.component';
import { type TableColumn, valueIn } from '#widgets/table/table-columns';
import { TableCellDirective } from '#widgets/table/table-templates';
import type { FinanceReport } from '../../report-view';
import { ReportRecords } from '../report-records.service';
import { reportWords, type ScreenWords } from '../report-words';
import { columnLook } from './column-look';
import {
  financeCell,
  financeCount,
  type FinanceLine,
  financeLines,
  financeTotals,
  groupText,
  isBilled,
} from './finance-lines';

/**
 * Below a subtotal of leases or contracts, an extra line shows their `fees`. Every group after the first begins with the
 * headings of the columns.
 */
type Part = (FinanceLine | { group: string; heads: true }) & { fees?: string };
/**
 * The index is the position in the final list and serves as the row's key. Group and place
 * wouldn't do, since a line of fees repeats the group and totals of its subtotal.
 */
type Line = Part & { index: number };

/**
 * Compared with the whole title of the report in `headingOf`, so it has to match to the letter.
 */
const RECEIPTS = 'Contas a Receber (Recebimentos)';
/**
 * Both names also occur in `billedTotals`, which names the totals of leases and contracts. A name
 * missing there would show as zero.
 */
const FEES = ['management_fee', 'management_fee_with_items'];

/** The result of a report on money: its records by group, with subtotals and the total. */
@Component({
  selector: 'report-finances-table:not([cashFlow])',
  imports: [DataTableComponent, TableCellDirective, TranslatePipe],
  template: `
    @if (lines().length) {
      <data-table
        [label]="report().title"
        [rows]="lines()"
        [columns]="columns()"
        [key]="indexOf"
        [heading]="heading()"
        [strong]="isSubtotal"
        [across]="feesOf"
        [rowClass]="classOf"
        footClass="total"
        opens
        [inPage]="inPage()"
        (opened)="openDetails($event)"
      >
        <ng-container *tableCell="let line of lines(); named: marked(); let column = column">
          <span class="text">{{ valueIn(line, column) }}</span>
          <span class="item-paid">
            @if (isPaid(line)) {
              <i class="icon" role="img" [title]="'paid' | translate" [attr.aria-label]="'paid' | translate">done</i>
            }
          </span>
        </ng-container>
      </data-table>
      @for (fee of totalFees(); track fee) {
        <p class="total">{{ fee }}</p>
      }
      @if (note(); as key) {
        <p>* {{ key | translate }}</p>
      }
    }
    @if (report().without_canceled) {
      <p>{{ 'report_finances_without_canceled' | translate }}</p>
    }
    <!-- The cash book includes landlords' bills, and this total doesn't. -->
    @if (withoutManaged()) {
      <p>{{ 'report_without_third_administration' | translate }}</p>
    }
  `,
  styleUrl: './tables.css',
  styles: `
    /* Within the padding of the cell, so that amounts stay aligned. */
    .item-paid {
      inline-size: 12px;
      margin-inline: -8px -12px;
      line-height: 1;
      color: var(--good);
    }
    .item-paid .icon {
      font-size: 12px;
    }
    /* The heading has the same star. It stands within the padding of the cell. */
    :host(.starred) ::ng-deep :is(.subtotal, .line.total, .line.foot) > div:last-child::after {
      inline-size: 6px;
      margin-inline: -8px -6px;
      content: '*';
    }
    /* The label of a total reaches over the empty cells beside it. */
    :host ::ng-deep :is(.subtotal, .foot) > .first:not(.end),
    :host ::ng-deep .subtotal > .first .text {
      overflow: visible;
      white-space: nowrap;
    }
    :host ::ng-deep .line.header-row {
      background: var(--ground);
      color: var(--ink-second);
      font-size: 12px;
      font-weight: 600;
    }
    p {
      margin: 0;
      padding: 4px 12px;
      color: var(--ink-quiet);
      font-size: 12px;
      line-height: 16px;
    }
    .total {
      color: var(--ink);
      font-size: 14px;
      font-weight: 650;
    }
  `,
  host: { '[class.in-page]': 'inPage()', '[class.starred]': 'isStarred()' },
})
export class ReportFinancesTableComponent {
  readonly report = input.required<FinanceReport>();
  /** Opened through a public link: records can't be opened. */
  readonly shared = input(false);
  readonly inPage = input(false, { transform: booleanAttribute });
  /** Whether the result includes the landlords' bills that the agency only passes on. */
  readonly managed = input(false);
  /** Emits after a record was changed in a dialog above the report. */
  readonly changed = output();

  readonly #records = inject(ReportRecords);
  readonly #words = reportWords();

  protected readonly valueIn = valueIn;
  /**
   * Returns a function, so that subtotals and the grand total share the same wording, and both are
   * rewritten when the language changes.
   */
  readonly #fees = computed(() => {
    const { text, amount } = this.#words();
    return (totals: Record<string, number>) => FEES.map((name) => `${text(name)}: ${amount(totals[name] ?? 0)}`);
  });
  protected readonly totalFees = computed(() =>
    isBilled(this.report()) ? this.#fees()(financeTotals(this.report())) : [],
  );
  /** The table has no row for a record, only one for the total. */
  readonly #isEmpty = computed(() => !this.report().group_by && !financeCount(this.report()));
  /**
   * Two groups of leases with two records and one record give eight lines: two records, subtotal,
   * fees, headings, record, subtotal, fees. On a phone the headings are left out, which makes
   * seven.
   */
  protected readonly lines = computed((): Line[] => {
    const view = this.report();
    // Without groups, `financeLines` gives no totals line, so an empty result would have no lines
    // and the template would drop the table. One line of totals keeps it on screen.
    const lines = this.#isEmpty() ? [{ group: '', totals: financeTotals(view) }] : financeLines(view);
    const repeats = screenType() !== ScreenType.phone;
    // `at` counts the lines before the extra ones are added, so `lines[at - 1]` is the real
    // predecessor. It is 0 for the first line, which therefore gets no headings. Fees are added
    // only within groups, because those of the whole report stand below the table.
    return lines
      .flatMap((line, at): Part[] => [
        ...(repeats && at && line.group !== lines[at - 1]!.group ? [{ group: line.group, heads: true as const }] : []),
        line,
        ...('totals' in line && isBilled(view) && view.group_by
          ? [{ ...line, fees: this.#fees()(line.totals).join(' · ') }]
          : []),
      ])
      .map((line, index) => ({ ...line, index }));
  });
  protected readonly columns = computed(() => {
    const [view, words] = [this.report(), this.#words()];
    const totals = financeTotals(view);
    const sum = (key: string): string =>
      (isBilled(view) ? '' : `${words.text('report_finances_include_items')} `) + words.text(key);
    // Without groups, the only line of totals is the one for an empty result, so it is labelled as
    // the total.
    const subtotal = sum(view.group_by ? 'subscription_subtotal' : 'report_finances_total');
    const grandTotal = view.group_by ? words.text('report_finances_total') : subtotal;
    return view.group_labels.map((field, at, all): TableColumn<Line> => {
      const { name } = field;
      // The star refers to the note below the table, which appears when there is a `total_value`
      // column.
      const heading = headingOf(name, view.title, words) + (name === 'total_value' ? '*' : '');
      const value = (line: Line): string => {
        if ('heads' in line) return heading;
        const cell = 'item' in line ? financeCell(view, line.item, field, words) : line.totals[name];
        // Only totals reach this, since `financeCell` gives a number or a text. The first column
        // carries the label, and other columns without a sum stay blank.
        if (cell === undefined) return at ? '' : subtotal;
        return typeof cell === 'number' ? words.amount(cell) : cell;
      };
      // Tests for the name and not the amount, so a sum of zero is still written. The first column
      // takes the label unless it has a sum itself.
      const total = name in totals ? words.amount(totals[name]!) : at ? undefined : grandTotal;
      // The order matters: the later `width` replaces the one from `columnLook`. The total is left
      // out for an empty result, where a line already shows it.
      return {
        ...columnLook(field, all),
        heading,
        value,
        // Amounts are narrower here, because they have no currency symbol.
        ...(field.value_type === 'currency' && { width: 128 }),
        ...(field.value_type === 'date' && { format: 'date' }),
        ...(total !== undefined && !this.#isEmpty() && { total }),
      };
    });
  });
  protected readonly heading = computed(() => {
    const [view, words] = [this.report(), this.#words()];
    if (!view.group_by) return undefined;
    // The texts are prepared once for each group, so that the returned function only looks them up
    // for each line.
    const texts = new Map(
      Object.keys(view.values).map((group) => [group, inCase(groupText(view, group, words), 'titlecase')]),
    );
    return (line: Line): string => texts.get(line.group) ?? '';
  });
  /** The second total of the cash book only has what is paid. */
  protected readonly isStarred = computed(
    () => this.report().source === 'finances' && Object.keys(financeTotals(this.report())).length > 1,
  );
  /** Invoices already show a status, so they need no mark. */
  protected readonly marked = computed(() => (this.report().source === 'invoices' ? [] : ['total_value']));
  protected readonly withoutManaged = computed(
    () => this.report().source === 'finances' && !this.managed() && hasProperties(getAccountType()),
  );
  protected readonly note = computed(() => {
    const { source, group_labels } = this.report();
    if (!group_labels.some(({ name }) => name === 'total_value')) return '';
    return source === 'invoices' ? 'report_finances_with_interest' : 'report_finances_only_paid';
  });
  /**
   * Fees contain `totals` too, so they share the class of their subtotal. `place` restarts in each
   * group, so the stripes fall on the second, fourth and further even records of every group.
   */
  protected readonly classOf = (line: Line): string => {
    if ('heads' in line) return 'header-row hasGroup not-clickable';
    if ('totals' in line) return `${this.report().group_by ? 'subtotal' : 'total'} not-clickable`;
    return `clickable${line.place % 2 ? ' odd-row' : ''}`;
  };
  protected readonly indexOf = (line: Line): number => line.index;
  protected readonly feesOf = (line: Line): string | undefined => line.fees;
  /**
   * Without the check for fees, that line would be emphasized like the subtotal above it.
   */
  protected readonly isSubtotal = (line: Line): boolean => 'totals' in line && !line.fees;
  protected readonly isPaid = (line: Line): boolean => 'item' in line && line.item.paid;

  /**
   * Does nothing for shared reports and for lines that aren't records.
   */
  protected async openDetails(line: Line): Promise<void> {
    if (this.shared() || !('item' in line)) return;
    const view = this.report();
    // Leases and contracts are opened by their code, other records by their `db_id`. A record
    // without the key it needs isn't opened.
    const key = isBilled(view) ? line.item.code : line.item.db_id;
    // Waits for the result of opening the record and emits only if it is truthy, so merely looking
    // at a record needn't cause a new read.
    if (key && (await this.#records.open(view.source, key))) this.changed.emit();
  }
}

/**
 * Serves both the column headings and those repeated between groups. In the report titled as
 * `RECEIPTS`, the payment date is called a receipt, and that text isn't put in title case here.
 */
function headingOf(name: string, title: string, { text, heading }: ScreenWords): string {
  if (name === 'due_date') return heading('maturity');
  if (name === 'paid_at') return title === RECEIPTS ? text('receipt') : heading('subscription_payment');
  return heading(name);
}
