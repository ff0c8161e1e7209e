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

/** The groups' columns: names, counts and further figures. Undefined for results by period. */
export const groupColumns = (view: TableReport): ReportCell[][] | undefined =>
  view.data['items']?.group_values as ReportCell[][] | undefined;

/** One count for each period. Null marks periods without a value, so that later counts keep their places. */
export function countsOf(view: TableReport, group: string): (number | null)[] {
  return Object.values(view.data).map(
    ({ group_values }) =>
      (group_values as Record<string, number>[])
        .map((record) => record[group])
        .find((count) => typeof count === 'number') ?? null,
  );
}

/** The records of a group, one list for each column of `labels`. */
function recordsOf(view: TableReport, group: string): ReportCell[][] | undefined {
  if (!groupColumns(view)) return Object.hasOwn(view.values, group) ? view.values[group] : undefined;
  if (!view.group_rows || !Object.hasOwn(view.group_rows, group)) return undefined;
  const places = view.group_rows[group]!;
  return view.values['items']?.map((column) => places.map((place) => column[place] ?? null));
}

const sum = (cells: readonly ReportCell[]): number => sumMoney(cells.map((cell) => Number(cell) || 0));

/** The number of records, and for deals their total value if the result has that column. */
export function totalsOf(view: TableReport): { quantTotal: number; valueTotal?: number } {
  const column = view.labels.findIndex(({ name, value_type }) => name === 'value' && value_type === 'currency');
  const worth = view.source === 'deal' && column >= 0;
  const valueTotal = worth ? sum(Object.values(view.values).flatMap((columns) => columns[column] ?? [])) : undefined;
  const rows = view.values['items']?.[0];
  if (!view.grouped || (rows && !groupColumns(view))) return { quantTotal: rows?.length ?? 0, valueTotal };
  const quantities = groupColumns(view)?.[1] ?? Object.keys(view.values).flatMap((group) => countsOf(view, group));
  // The first row of a conversion is already the total.
  const whole = view.group_by === 'conversion' && groupColumns(view);
  return { quantTotal: sum(whole ? quantities.slice(1) : quantities), valueTotal };
}
