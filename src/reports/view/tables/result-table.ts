import { sumMoney } from '#core/money/money';
import type { ReportField } from '#reports/report';
import type { ReportCell, TableReport } from '#reports/report-view';

export interface ResultRow {
  index: number;
  /** The key of the record, or the name of the group. */
  key: string;
  cells: ReportCell[];
}

export interface ResultTable {
  layout: 'plain' | 'conversion' | 'field' | 'period';
  columns: ReportField[];
  rows: ResultRow[];
}

/** The rows of a result, or the records of one of its groups. */
export function resultTable(view: TableReport, group?: string): ResultTable {
  const records = view.grouped ? (group === undefined ? undefined : recordsOf(view, group)) : view.values['items'];
  if (records || !view.grouped) {
    const [keys = [], ...columns] = records ?? [];
    return { layout: 'plain', columns: view.labels.slice(1), rows: rowsOf(keys, columns) };
  }
  const groups = groupColumns(view);
  if (groups) {
    const layout = view.group_by === 'conversion' ? 'conversion' : 'field';
    return { layout, columns: view.group_labels, rows: rowsOf(groups[0] ?? [], groups) };
  }
  const periods = Object.keys(view.data).map((name): ReportField => ({ name, value_type: 'int' }));
  return {
    layout: 'period',
    columns: [...view.group_labels.slice(0, 1), ...periods],
    rows: Object.keys(view.values).map((key, index) => ({ index, key, cells: [key, ...countsOf(view, key)] })),
  };
}

const rowsOf = (keys: readonly ReportCell[], columns: readonly ReportCell[][]): ResultRow[] =>
  keys.map((key, index) => ({ index, key: String(key), cells: columns.map((column) => column[index] ?? null) }));

/** The names of the groups, their quantities, and what else is told of them; nothing of a result by periods. */
export const groupColumns = (view: TableReport): ReportCell[][] | undefined =>
  view.data['items']?.group_values as ReportCell[][] | undefined;

/** One for each period. Where there is none, null keeps the later ones in their places. */
export function countsOf(view: TableReport, group: string): (number | null)[] {
  return Object.values(view.data).map(
    ({ group_values }) =>
      (group_values as Record<string, number>[])
        .map((record) => record[group])
        .find((count) => typeof count === 'number') ?? null,
  );
}

/** A group's records, one list for each column of `labels`. */
function recordsOf(view: TableReport, group: string): ReportCell[][] | undefined {
  if (!groupColumns(view)) return Object.hasOwn(view.values, group) ? view.values[group] : undefined;
  if (!view.group_rows || !Object.hasOwn(view.group_rows, group)) return undefined;
  const places = view.group_rows[group]!;
  return view.values['items']?.map((column) => places.map((place) => column[place] ?? null));
}

const sum = (cells: readonly ReportCell[]): number => sumMoney(cells.map((cell) => Number(cell) || 0));

/** How many records a result is made of, and for deals what they are worth where it says so. */
export function totalsOf(view: TableReport): { quantTotal: number; valueTotal?: number } {
  const column = view.labels.findIndex(({ name, value_type }) => name === 'value' && value_type === 'currency');
  const worth = view.source === 'deal' && column >= 0;
  const valueTotal = worth ? sum(Object.values(view.values).flatMap((columns) => columns[column] ?? [])) : undefined;
  if (!view.grouped) return { quantTotal: view.values['items']?.[0]?.length ?? 0, valueTotal };
  const quantities = groupColumns(view)?.[1] ?? Object.keys(view.values).flatMap((group) => countsOf(view, group));
  // A conversion's first row is the whole already.
  const whole = view.group_by === 'conversion' && groupColumns(view);
  return { quantTotal: sum(whole ? quantities.slice(1) : quantities), valueTotal };
}
