/*
 * Shows a cash flow result with a row for each balance, category or visible subcategory and a
 * column for each amount. `cashFlowLines` flattens the report into rows, and the column names are
 * positions in the amounts of a row, so both sides must count cells in the same way. Toggling a
 * category changes a set of keys, from which the rows are computed again. While printing, all
 * categories are open and the entry buttons become plain amounts.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { ScreenType, screenType } from '#core/environment/screen-type';
import { Navigation } from '#core/navigation/navigation.service';
import { PrintService } from '#core/printing/print.service';
import { DataTableComponent } from '#widgets/table/data-table.component';
import type { TableColumn } from '#widgets/table/table-columns';
import { TableCellDirective } from '#widgets/table/table-templates';
import type { CashFlowCategory, CashFlowEntry, CashFlowReport } from '../../report-view';
import { reportWords } from '../report-words';
import { type CashFlowLine, cashFlowLines, hasPrediction } from './cash-flow-lines';

/**
 * The cash flow month by month. Categories expand to subcategories, and amounts of subcategories open their entries.
 */
@Component({
  selector: 'report-finances-table[cashFlow]',
  imports: [DataTableComponent, TableCellDirective],
  template: `
    <data-table
      [class]="'table cash_flow ' + (isDouble() ? 'realized_and_predicted' : 'realized')"
      inPage
      keepsColumns
      opens
      [label]="report().title"
      [rows]="lines()"
      [columns]="columns()"
      [key]="keyOf"
      [strong]="isBalance"
      [rowClass]="classOf"
      (opened)="toggle($event)"
    >
      <ng-container *tableCell="let line of lines(); named: 'category'">
        @if (line.kind === 'category') {
          <button type="button" class="category-name" [attr.aria-expanded]="line.expanded" (click)="toggle(line)">
            <i class="icon" aria-hidden="true">{{ line.expanded ? 'keyboard_arrow_down' : 'keyboard_arrow_right' }}</i>
            <span class="text" [title]="line.text">{{ line.text }}</span>
          </button>
        } @else {
          @if (line.part === 'final_balance') {
            <img src="assets/images/report-final-balance.png" alt="" width="20" height="10" />
          }
          <span class="text" [class]="line.kind" [title]="line.text">{{ line.text }}</span>
        }
      </ng-container>
      <ng-container *tableCell="let line of lines(); let column = column">
        @let amount = line.amounts[+column.name] ?? 0;
        @let entries = line.entries?.[+column.name];
        @if (entries?.length && !printing()) {
          <button
            type="button"
            class="text-link has-items"
            aria-haspopup="dialog"
            (click)="showTransactions(entries!, $event)"
          >
            {{ words().amount(amount) }}
          </button>
        } @else {
          <span [class.negative]="amount < 0" [class.zero]="!amount">{{ words().amount(amount) }}</span>
        }
      </ng-container>
    </data-table>
  `,
  styleUrl: './tables.css',
  styles: `
    .category-name {
      display: flex;
      align-items: center;
      align-self: stretch;
      gap: 4px;
      min-inline-size: 0;
      text-align: start;
    }
    .icon,
    .zero {
      color: var(--ink-quiet);
    }
    .subcategory {
      padding-inline-start: 36px;
      color: var(--ink-second);
    }
    .has-items {
      align-self: stretch;
      font-weight: 400;
    }
    .negative {
      color: var(--danger);
    }
    :host ::ng-deep .total_incomes {
      color: var(--good);
    }
    :host ::ng-deep .total_expenses {
      color: var(--danger);
    }
    :host ::ng-deep .final_balance.strong {
      background: var(--field);
    }
  `,
  host: { class: 'in-page' },
})
export class CashFlowTableComponent {
  readonly report = input.required<CashFlowReport>();

  readonly #navigation = inject(Navigation);
  /** The categories that were opened or closed in this result. */
  readonly #toggled = linkedSignal({ source: this.report, computation: (): ReadonlySet<string> => new Set() });
  protected readonly printing = inject(PrintService).printing;
  protected readonly words = reportWords();

  protected readonly lines = computed(() => {
    const [toggled, all] = [this.#toggled(), this.printing()];
    // The set holds differences from the report's own `expanded`, not the open categories. A
    // category that arrives expanded is closed once its key is in the set (true !== true), and one
    // that arrives closed is opened by it (false !== true).
    const isOpen = (key: string, { expanded }: CashFlowCategory): boolean => all || !!expanded !== toggled.has(key);
    return cashFlowLines(this.report(), isOpen, this.words().text);
  });
  protected readonly isDouble = computed(() => hasPrediction(this.report()));
  /** The names of these columns are their indexes. */
  protected readonly columns = computed((): TableColumn<CashFlowLine>[] => {
    const { period, heading } = this.words();
    // The first label heads the column of names, so the periods start at the second.
    const periods = this.report()
      .group_labels.slice(1)
      .map(({ name }) => period(name));
    // Predicted comes first because the amounts of a period are flattened in that order. Swapping
    // the two would put the headings over the wrong numbers.
    const kinds = ['report_filter_predicted', 'report_filter_realized'].map(heading);
    // With predictions, three periods give six columns, named "0" to "5". The realized amount of
    // the second period is then column "3", which the cell template reads as `amounts[3]`.
    const headings = this.isDouble()
      ? periods.flatMap((above) => kinds.map((kind) => ({ above, heading: kind, width: 116 })))
      : periods.map((name) => ({ heading: name, width: 140 }));
    return [
      {
        name: 'category',
        heading: heading(this.report().group_labels[0]!.name),
        width: screenType() === ScreenType.phone ? 156 : 260,
      },
      ...headings.map((column, at) => ({ ...column, name: String(at), align: 'end' as const })),
    ];
  });
  protected readonly keyOf = (line: CashFlowLine): string => line.key;
  protected readonly isBalance = (line: CashFlowLine): boolean => line.kind === 'balance';
  /**
   * The part doubles as a CSS class, so a balance named `total_incomes` gets its colour from the
   * styles above.
   */
  protected readonly classOf = ({ kind, part }: CashFlowLine): string =>
    `${part} ${kind === 'category' ? 'clickable' : 'not-clickable'}`;

  /**
   * Receives rows of every kind from the table, but only categories have something to expand.
   */
  protected toggle({ kind, key }: CashFlowLine): void {
    if (kind !== 'category') return;
    // A copy is needed, because a signal that is set to the same Set object doesn't notify, and
    // the rows would stay as they were.
    const toggled = new Set(this.#toggled());
    // `delete` returns false when the key was absent, so one call removes it and the next adds it.
    if (!toggled.delete(key)) toggled.add(key);
    this.#toggled.set(toggled);
  }

  /**
   * Gets the entries of one cell only. The template offers the button just for cells that have
   * entries, so the list isn't empty.
   */
  protected showTransactions(items: readonly CashFlowEntry[], event: Event): void {
    void this.#navigation.openPopover('PopoverFinancesItemsComponent', { items }, { event });
  }
}
