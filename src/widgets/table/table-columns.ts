import type { ValueKind } from '#core/pipes/value-format.pipe';
import type { RowKey } from '#widgets/lists/paged-list';

export interface TableColumn<T> {
  /** The row's field, the key of its heading and what `order_by` holds, unless more is said. */
  name: string;
  /** The translation key of the heading; an empty one leaves a column of buttons without any. */
  title?: string;
  /** A heading that is a text already, such as a month. */
  heading?: string;
  /** A text that stands in a row above the headings, once for all neighbours that have it. */
  above?: string;
  /** The least width in pixels, 120 by default. Room that is left over is shared in proportion. */
  width?: number;
  /** Takes none of the room that is left over. */
  fixed?: boolean;
  /** Figures stand at the end; amounts and percentages do so by themselves. */
  align?: 'start' | 'center' | 'end';
  sortable?: boolean;
  /** What is sorted, and shown where no template draws the cell. */
  value?: (row: T) => unknown;
  format?: ValueKind | (string & {});
  /** Stands in a row at the foot that stays in view. */
  total?: string | number;
  /** On phones the title leads a row, with what is `beside` it; the others follow under their headings. */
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

/** The upper row of a head in two rows; nothing where no column has a text above it. */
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

/** Another column begins rising; the same one turns round. */
export function nextSort(sort: Partial<TableSort> | undefined, column: string): TableSort {
  return { order_by: column, sort_by: sort?.order_by === column && sort.sort_by !== 'desc' ? 'desc' : 'asc' };
}

const texts = new Intl.Collator('pt-BR', { numeric: true, sensitivity: 'base' });

/** Numbers by their size, texts as people read them ("2" before "10"); empty cells come last either way. */
export function sortRows<T>(rows: readonly T[], column: TableColumn<T>, direction: TableSort['sort_by']): T[] {
  const sign = direction === 'desc' ? -1 : 1;
  const entries = rows.map((row) => ({ row, value: valueIn(row, column) ?? '' }));
  entries.sort(({ value: a }, { value: b }) => {
    if (a === '' || b === '') return Number(a === '') - Number(b === '');
    return sign * (typeof a === 'number' && typeof b === 'number' ? a - b : texts.compare(String(a), String(b)));
  });
  return entries.map(({ row }) => row);
}
