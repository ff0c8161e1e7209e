import { NgTemplateOutlet } from '@angular/common';
import {
  booleanAttribute,
  Component,
  computed,
  contentChild,
  contentChildren,
  ElementRef,
  inject,
  input,
  linkedSignal,
  model,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ScreenType, screenType } from '#core/environment/screen-type';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { PrintService } from '#core/printing/print.service';
import { hasRoom } from '#widgets/details/has-room';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import type { Selection } from '#widgets/lists/list-selection';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { type ListPlace, MARGIN } from '#widgets/lists/rows/list-view';
import { LongListComponent } from '#widgets/lists/long-list.component';
import { keyOf, PagedList, type RowKey } from '#widgets/lists/paged-list';
import { type PaperCell, type PaperRow, PaperRowsDirective } from './paper-rows.directive';
import {
  nextSort,
  sortRows,
  type TableCellPlace,
  type TableColumn,
  type TableSort,
  upperHeadings,
  valueIn,
} from './table-columns';
import { TableCellDirective, TableHeadDirective, TableRowDirective } from './table-templates';

const WIDTH = 120;
const CHECK_WIDTH = 44;

/**
 * A long list in columns. It can be sorted, keeps its head and first column in view, prints all rows, and shows plain rows
 * on phones.
 *
 *     <data-table [label]="'invoices' | translate" [rows]="invoices" [columns]="columns" [(sort)]="sort" opens (opened)="show($event)">
 *       <invoice-status *tableCell="let invoice of invoices; named: 'status'" [invoice]="invoice" />
 *       <invoice-item *listRow="let invoice of invoices" [invoice]="invoice" />
 *     </data-table>
 *
 * `*listRow` is the template of a row on phones. Without it, phones show each cell below its heading. `whenEmpty`,
 * `selectionAction` and the inputs with the same names work as in `long-list`.
 */
@Component({
  selector: 'data-table',
  imports: [
    ItemEmptyMessageComponent,
    ListRowDirective,
    LongListComponent,
    NgTemplateOutlet,
    PaperRowsDirective,
    TranslatePipe,
    ValueFormatPipe,
  ],
  templateUrl: './data-table.component.html',
  styleUrl: './data-table.component.css',
  host: {
    'data-print-whole': '',
    '[class.in-page]': 'inPage()',
    '[class.as-rows]': 'asRows()',
    '[style.--columns]': 'tracks()',
    '[style.--row-cursor]': 'opens() ? null : "auto"',
    '(focusin)': 'arrived($event.target)',
    '(focusout)': 'typing.set(isField($event.relatedTarget))',
    '(keydown)': 'keydown($event)',
  },
})
export class DataTableComponent<T> {
  readonly rows = input.required<PagedList<T> | readonly T[] | undefined>();
  readonly columns = input.required<readonly TableColumn<T>[]>();
  readonly label = input.required<string>();
  readonly key = input<(row: T) => RowKey>();
  readonly heading = input<(row: T) => string>();
  /** An array is sorted here. With a `PagedList`, the screen must send the sorting to the server. */
  readonly sort = model<Partial<TableSort>>();
  /** Rows can be clicked to open them. */
  readonly opens = input(false, { transform: booleanAttribute });
  readonly openRow = input<RowKey>();
  /** Highlighted rows, such as subtotals. */
  readonly strong = input<(row: T) => boolean>();
  /** CSS classes for a row, which the screen styles. */
  readonly rowClass = input<(row: T) => string>();
  /** CSS classes for the row of totals. */
  readonly footClass = input('');
  /** A text that replaces the cells of a row and spans all columns. */
  readonly across = input<(row: T) => string | undefined>();
  readonly selectable = input(false, { transform: booleanAttribute });
  readonly selected = model<Selection>();
  /** The cell that last had the focus. */
  readonly chosenCell = model<TableCellPlace>();
  readonly place = model<ListPlace>();
  /**
   * The page scrolls instead of the table, and the head sticks at `--headings-top`. Works only if all columns fit; give
   * a wide table a height instead.
   */
  readonly inPage = input(false, { transform: booleanAttribute });
  /** Keeps the columns on phones, for tables that must be read across. */
  readonly keepsColumns = input(false, { transform: booleanAttribute });
  readonly failedText = input('');
  readonly drawAhead = input(MARGIN);
  readonly opened = output<T>();

  protected readonly list = viewChild.required<LongListComponent<T>>(LongListComponent);
  protected readonly phoneRow = contentChild<ListRowDirective<T>>(ListRowDirective);
  protected readonly rowAround = contentChild(TableRowDirective);
  protected readonly headExtra = contentChild(TableHeadDirective);
  private readonly cells = contentChildren<TableCellDirective<T>>(TableCellDirective);
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #print = inject(PrintService);

  /** One instance for all cells. */
  readonly #format = new ValueFormatPipe();
  protected readonly asRows = computed(() => screenType() === ScreenType.phone && !this.keepsColumns());
  protected readonly checks = computed(() => this.selectable() && !this.asRows());
  protected readonly printing = computed(() => this.#print.printing() && !this.#host.closest('.page.below'));
  protected readonly hasTotals = computed(() => this.columns().some(({ total }) => total !== undefined));
  protected readonly keyOf = computed(() => {
    const rows = this.rows();
    return this.key() ?? (rows instanceof PagedList ? rows.key : keyOf);
  });
  /** The columns with everything needed to draw them. */
  protected readonly parts = computed(() => {
    const [columns, cells] = [this.columns(), this.cells()];
    const title = columns.find(({ onPhone }) => onPhone === 'title') ?? columns[0];
    const general = cells.find((cell) => !cell.tableCellNamed());
    return columns.map((column) => ({
      column,
      name: column.name,
      title: column.title ?? column.name,
      align: column.align ?? (column.format === 'currency' || column.format === 'percentage' ? 'end' : 'start'),
      onPhone: column.onPhone ?? (column === title ? 'title' : 'labelled'),
      template: (cells.find((cell) => [cell.tableCellNamed()].flat().includes(column.name)) ?? general)?.template,
    }));
  });
  protected readonly paper = computed(() => {
    const [parts, layout, across] = [this.parts(), this.list().layout(), this.across()];
    return layout.rows.flatMap((row, index): PaperRow<T>[] => {
      const text = across?.(row);
      const style = [this.rowClass()?.(row), this.strong()?.(row) && 'strong'].filter(Boolean).join(' ');
      const cells = parts.map(({ column, align, template }): PaperCell<T> => ({
        text: template ? '' : this.textIn(row, column),
        align,
        template,
        context: { $implicit: row, column, chosen: false },
      }));
      const drawn = { style, cells: text ? [{ text, span: parts.length }] : cells };
      if (!layout.startsGroup(index)) return [drawn];
      return [{ heads: true, style: '', cells: [{ text: layout.heading(index), span: parts.length }] }, drawn];
    });
  });
  protected readonly upper = computed(() => upperHeadings(this.columns()));
  protected readonly tracks = computed(() =>
    [
      this.checks() ? `${CHECK_WIDTH}px` : '',
      ...this.columns().map(({ width = WIDTH, fixed }) => (fixed ? `${width}px` : `minmax(${width}px, ${width}fr)`)),
    ].join(' '),
  );
  protected readonly width = computed(() =>
    this.columns().reduce((sum, { width = WIDTH }) => sum + width, this.checks() ? CHECK_WIDTH : 0),
  );
  protected readonly fits = hasRoom(this.width);

  /** While the user edits cells, rows keep their order, so that the edited row doesn't move away. */
  protected readonly typing = signal(false);
  protected readonly shown = linkedSignal({
    source: () => ({ rows: this.rows(), sort: this.sort(), typing: this.typing() }),
    computation: ({ rows, sort, typing }, before?: { value: Rows<T> }): Rows<T> => {
      const column = this.columns().find(({ name }) => name === sort?.order_by);
      if (!rows || rows instanceof PagedList || !column) return rows;
      if (!typing || !Array.isArray(before?.value)) return sortRows(rows, column, sort?.sort_by ?? 'asc');
      const key = this.keyOf();
      const places = new Map((before.value as T[]).map((row, index) => [key(row), index]));
      return sortRows(rows, { name: '', value: (row) => places.get(key(row)) }, 'asc');
    },
  });

  /** Scrolls to the row if it isn't in view. */
  reveal(key: RowKey): void {
    this.list().reveal(key);
  }

  protected sortBy(name: string): void {
    this.typing.set(false);
    this.list().scrollToTop();
    this.sort.set(nextSort(this.sort(), name));
  }

  protected direction(name: string): 'ascending' | 'descending' | null {
    if (this.sort()?.order_by !== name) return null;
    return this.sort()?.sort_by === 'desc' ? 'descending' : 'ascending';
  }

  protected check(event: MouseEvent, row: T): void {
    const { selection, layout } = this.list();
    const key = this.keyOf()(row);
    if (event.shiftKey) selection.extend(layout().indexOf(key), key);
    else selection.toggle(key);
    // An empty selection ends the selecting, so that clicks open rows again.
    if (!this.selected()?.size) this.selected.set(undefined);
  }

  protected checkAll(): void {
    if (this.list().selection.isAll()) this.selected.set(undefined);
    else this.list().selection.all();
  }

  protected textIn(row: T, column: TableColumn<T>): string {
    return String(this.#format.transform(valueIn(row, column), column.format ?? '') ?? '');
  }

  protected arrived(target: EventTarget | null): void {
    this.typing.set(this.isField(target));
    const column = (target as Element).closest<HTMLElement>('[data-column]')?.dataset['column'];
    const key = this.list().view.itemOf(target)?.key;
    if (column && key !== undefined) this.chosenCell.set({ key, column });
  }

  protected isField(target: EventTarget | null): boolean {
    return target instanceof HTMLInputElement && this.#host.contains(target);
  }

  /** Enter and the arrow keys move up and down a column of fields, as in a spreadsheet. */
  protected keydown(event: KeyboardEvent): void {
    const field = event.target as HTMLElement;
    const step = { ArrowDown: 1, ArrowUp: -1, Enter: event.shiftKey ? -1 : 1 }[event.key];
    if (!step || !field.closest('cell-input')) return;
    event.preventDefault();
    const row = Number(field.closest('[aria-rowindex]')!.ariaRowIndex) + step;
    const column = CSS.escape(field.closest<HTMLElement>('[data-column]')?.dataset['column'] ?? '');
    const next = this.#host.querySelector<HTMLElement>(`[aria-rowindex="${row}"] [data-column="${column}"] input`);
    if (!next) return;
    next.focus({ preventScroll: true });
    this.list().view.reveal(this.list().view.itemOf(next)!.index);
  }
}

type Rows<T> = PagedList<T> | readonly T[] | undefined;
