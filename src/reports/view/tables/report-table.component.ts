/*
 * Shows a report's result and leads from its groups to their records. The report and the chosen
 * group feed `table`, and the header, columns, row classes and cell templates derive from it, so
 * setting `group` is enough to redraw everything. A click on a row arrives in `open`, which either
 * enters a group or hands the record to `ReportRecords`. Cells are found by position, not by name,
 * so columns and cells must keep the same order.
 */
import { booleanAttribute, Component, computed, inject, input, model, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { PrintService } from '#core/printing/print.service';
import { PopoverTextListComponent } from '#widgets/popovers/popover-text-list.component';
import { DataTableComponent } from '#widgets/table/data-table.component';
import { type TableColumn, valueIn } from '#widgets/table/table-columns';
import { TableCellDirective } from '#widgets/table/table-templates';
import { columnKey } from '../../report-keys';
import type { TableReport } from '../../report-view';
import { ReportRecords } from '../report-records.service';
import { reportWords } from '../report-words';
import { columnLook } from './column-look';
import { type ResultRow, resultTable } from './result-table';

/**
 * The result of a report on deals, properties, contacts or activities. Groups open their records, and records their
 * screens.
 */
@Component({
  selector: 'report-table',
  imports: [DataTableComponent, TableCellDirective, TranslatePipe, ValueFormatPipe],
  template: `
    @if (inGroup()) {
      <header>
        <button type="button" class="button" (click)="group.set(undefined)">
          <i class="icon" aria-hidden="true">arrow_back</i>{{ 'report_all_groups' | translate }}
        </button>
        <h2>{{ group() }}</h2>
        <span>{{ words().count(table().rows.length) }}</span>
      </header>
    }
    <!-- A new element for each layout, so that the table starts at its top. -->
    @for (layout of [table().layout]; track layout + inGroup()) {
      <data-table
        [label]="report().title"
        [rows]="table().rows"
        [columns]="columns()"
        [key]="indexOf"
        [rowClass]="classOf"
        [strong]="isWhole"
        opens
        [inPage]="inPage()"
        [keepsColumns]="layout !== 'plain'"
        (opened)="open($event)"
      >
        <ng-container *tableCell="let row of table().rows; named: listed(); let column = column">
          @if (listIn(row, column); as list) {
            <span class="text">{{ printing() ? list.join(', ') : list[0] }}</span>
            @if (list.length > 1 && !printing()) {
              <button type="button" class="text-link" aria-haspopup="dialog" (click)="showDetails(list, $event)">
                +{{ list.length - 1 }}
              </button>
            }
          } @else {
            <span class="text" [class.link-css]="column.format === 'link'">{{
              valueIn(row, column) | valueFormat: column.format ?? ''
            }}</span>
            @if (column.name === 'advert_log_charge') {
              <i class="icon" aria-hidden="true">open_in_new</i>
            }
          }
        </ng-container>
      </data-table>
    }
  `,
  styleUrl: './tables.css',
  styles: `
    header {
      display: flex;
      align-items: center;
      gap: 12px;
      padding: 8px 12px;
      border-block-end: 1px solid var(--line);
      color: var(--ink-second);
    }
    h2 {
      margin: 0;
      color: var(--ink);
      font-size: 15px;
    }
    .link-css {
      color: var(--link);
    }
    @media print {
      .button {
        display: none;
      }
    }
  `,
  host: { '[class.in-page]': 'inPage()' },
})
export class ReportTableComponent {
  readonly report = input.required<TableReport>();
  /** The group whose records are shown instead of the groups. */
  readonly group = model<string>();
  /** Opened through a public link: records can't be opened. */
  readonly shared = input(false);
  /**
   * With `booleanAttribute` the bare attribute `inPage` counts as true.
   */
  readonly inPage = input(false, { transform: booleanAttribute });
  /** Emits after a record was changed in a dialog above the report. */
  readonly changed = output();

  readonly #navigation = inject(Navigation);
  readonly #records = inject(ReportRecords);
  protected readonly printing = inject(PrintService).printing;
  protected readonly words = reportWords();
  /**
   * Formats period names for headings in code; the template's pipe is a separate instance.
   */
  readonly #format = new ValueFormatPipe();

  /**
   * A group name that a grouped report doesn't have yields the groups again, not an empty table.
   * Ungrouped reports ignore the name.
   */
  protected readonly table = computed(() => resultTable(this.report(), this.group()));
  /**
   * Tests the layout rather than `group()`, because a name without records leaves the groups on
   * screen, and then there is nothing to go back from.
   */
  protected readonly inGroup = computed(() => this.report().grouped && this.table().layout === 'plain');
  protected readonly columns = computed(() => {
    const [{ layout, columns }, words] = [this.table(), this.words()];
    // Later spreads win over earlier ones. Outside the plain layout the first column is 136 wide,
    // but 162 if it holds currency. In a result by period, the columns after the first are named
    // after their periods, so the formatted period replaces the heading from `words`.
    return columns.map((field, at): TableColumn<ResultRow> => ({
      ...columnLook(field, columns),
      ...(layout !== 'plain' && !at && { width: 136 }),
      // Totals have more digits than single amounts.
      ...(layout !== 'plain' && field.value_type === 'currency' && { width: 162 }),
      heading: words.heading(columnKey(field.name, layout !== 'plain')),
      ...(layout === 'period' && at > 0 && { heading: this.#format.transform(field.name, 'period'), width: 150 }),
      format: field.value_type,
      // Reads the cell at the column's own position: the column with `at` 2 takes `row.cells[2]`.
      // Reordering `columns` here without the cells would show values under wrong headings.
      value: ({ cells: { [at]: cell } }) => cell,
    }));
  });
  /** Columns whose cells hold several values, or links. */
  protected readonly listed = computed(() => {
    const { layout, columns, rows } = this.table();
    // The names decide which columns get the cell template above. One list in one row is enough to
    // include a column; its rows with single values then take the template's plain text branch.
    // Without rows only link columns remain.
    return columns
      .filter(({ name, value_type }, at) => {
        const isLink = layout === 'plain' && (value_type === 'link' || name === 'advert_log_charge');
        return isLink || rows.some((row) => Array.isArray(row.cells[at]));
      })
      .map(({ name }) => name);
  });
  /**
   * Positions are unique within a table, while keys may repeat: empty record keys all become the
   * text "null".
   */
  protected readonly indexOf = (row: ResultRow): number => row.index;
  /** The first row of a conversion is the total of all others. */
  protected readonly isWhole = (row: ResultRow): boolean => this.table().layout === 'conversion' && !row.index;
  /**
   * For a conversion, row 0 gets "not-clickable" and row 3 gets "clickable odd-row". This and the
   * two functions above are arrow fields because the table receives them as bare values and `this`
   * must stay bound.
   */
  protected readonly classOf = (row: ResultRow): string =>
    (this.isWhole(row) ? 'not-clickable' : 'clickable') + (row.index % 2 ? ' odd-row' : '');
  /**
   * Templates reach only class members, so the imported function is exposed here.
   */
  protected readonly valueIn = valueIn;

  /**
   * Undefined sends the template to its single value branch. An empty list still counts as a list
   * and shows a blank cell without a button. With three values the screen shows the first and
   * "+2", while print joins all three.
   */
  protected listIn(row: ResultRow, column: TableColumn<ResultRow>): string[] | undefined {
    const cell = valueIn(row, column);
    return Array.isArray(cell) ? cell : undefined;
  }

  /**
   * Receives the whole list, including the value that the cell already shows. Nothing waits for
   * the popover, so its promise is dropped.
   */
  protected showDetails(items: string[], event: Event): void {
    void this.#navigation.openPopover(PopoverTextListComponent, { items }, { event });
  }

  protected async open(row: ResultRow): Promise<void> {
    // In shared reports this also keeps groups closed, not only records. The total of a conversion
    // stands for all groups, so it has no records of its own to show.
    if (this.shared() || this.isWhole(row)) return;
    // Outside the plain layout `row.key` is a group name, in it the key of a record. Setting the
    // group recomputes `table`, and the changed layout gives the records a new table element.
    // `changed` is emitted only if opening the record resolves to a truthy result.
    if (this.table().layout !== 'plain') this.group.set(row.key);
    else if (await this.#records.open(this.report().source, row.key)) this.changed.emit();
  }
}
