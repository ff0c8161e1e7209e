import type { ValueKind } from '#core/pipes/value-format.pipe';
import type { RowKey } from '#widgets/lists/paged-list';

export interface TableColumn<T> {
  /**
   * The field of the row. Also the translation key of the heading and the value of `order_by`, unless set otherwise.
   */
  name: string;
  /** The translation key of the heading; empty for a column of buttons. */
  title?: string;
  /** A heading that needs no translation, such as a month. */
  heading?: string;
  /** A text in a row above the headings. Neighboring columns with the same text share it. */
  above?: string;
  /** The minimum width in pixels, 120 by default. Columns share the remaining width in proportion. */
  width?: number;
  /** The column keeps its minimum width. */
  fixed?: boolean;
  /** Amounts and percentages are at the end by default. */
  align?: 'start' | 'center' | 'end';
  sortable?: boolean;
  /** The arrow of a column by which the table isn't sorted: upwards, unless it is "desc". */
  order?: TableSort['sort_by'];
  /** The value to sort by, also shown in cells without a template. */
  value?: (row: T) => unknown;
  format?: ValueKind | (string & {});
  /** Shown in a fixed row at the bottom. */
  total?: string | number;
  /** On phones, "title" comes first in a row, followed by "beside". Other columns appear below with their headings. */
  onPhone?: 'title' | 'beside' | 'hidden';
}

export interface TableSort {
  order_by: string;
  sort_by: 'asc' | 'desc';
}

export interface TableCellPlace {
  key: RowKey;
  column: string;
}

export function valueIn<T>(row: T, column: TableColumn<T>): unknown {
  return column.value ? column.value(row) : (row as Record<string, unknown>)[column.name];
}

/** The cells of the row above the headings; empty if no column has a text there. */
export function upperHeadings<T>(columns: readonly TableColumn<T>[]): { first: TableColumn<T>; span: number }[] {
  if (!columns.some(({ above }) => above)) return [];
  const cells: { first: TableColumn<T>; span: number }[] = [];
  for (const column of columns) {
    const last = cells.at(-1);
    if (column.above && last?.first.above === column.above) last.span++;
    else cells.push({ first: column, span: 1 });
  }
  return cells;
}

/** Sorts a new column in ascending order, and reverses the current one. */
export function nextSort(sort: Partial<TableSort> | undefined, column: string): TableSort {
  return { order_by: column, sort_by: sort?.order_by === column && sort.sort_by !== 'desc' ? 'desc' : 'asc' };
}

const texts = new Intl.Collator('pt-BR', { numeric: true, sensitivity: 'base' });

/** Sorts numbers by value and texts in natural order ("2" before "10"). Empty cells always come last. */
export function sortRows<T>(rows: readonly T[], column: TableColumn<T>, direction: TableSort['sort_by']): T[] {
  const sign = direction === 'desc' ? -1 : 1;
  const entries = rows.map((row) => ({ row, value: valueIn(row, column) ?? '' }));
  entries.sort(({ value: a }, { value: b }) => {
    if (a === '' || b === '') return Number(a === '') - Number(b === '');
    return sign * (typeof a === 'number' && typeof b === 'number' ? a - b : texts.compare(String(a), String(b)));
  });
  return entries.map(({ row }) => row);
}
