/*
 * Turns the rows of a source into the table and chart data of a report. tableReport filters the
 * rows, translates their words, sorts them and then groups them, in that order, since each step
 * relies on the one before. Without a group the result is a plain table. With one, byPeriod counts
 * rows over time for a line chart, and byGroup works out quantities and measures for the other
 * charts. Tables and group values are mostly stored by column, so their order must match that of
 * the labels.
 */
import { type Day } from '#core/dates/day';
import { sumMoney, toCents } from '#core/money/money';
import { percentages } from '#core/money/percentages';
import { agencyDay } from '#local/settings/agency-day';
import { isDateField, type Period } from '#reports/report-filter';
import type { ReportField } from '#reports/report';
import type { ReportCell, TableReport } from '#reports/report-view';
import type { StoredReport } from '../report-records.ts';
import { type ReportQuery, chosenRows, periodAsked, periodName, periodsWithin, sorted } from './report-rows.ts';
import { type GroupMeasure, type ReportSource, type Row } from '../sources/report-source.ts';

/**
 * How and by whom a report is viewed, passed along unchanged to the steps that need it.
 */
export interface Viewing {
  asked: ReportQuery;
  today: Day;
  shared: boolean;
  /** Translates the system's words into the viewer's language. */
  word: (word: string) => string;
}

type Definition = Pick<
  StoredReport,
  'title' | 'source' | 'fields' | 'filters' | 'group_by' | 'order_by' | 'order' | 'graph_type'
>;

/** The result of a report on deals, properties, contacts or activities; null when no record fits. */
export function tableReport(
  source: ReportSource,
  rows: readonly Row[],
  report: Definition,
  viewing: Viewing,
): Omit<TableReport, 'report_shared'> | null {
  const { asked, today, shared, word } = viewing;
  // The filters run on the stored words, and get the translator so that a text filter can match
  // either form.
  const found = chosenRows(rows, report, asked, today, shared, word);
  if (!found.length) return null;
  // Translate first, so that rows are sorted and grouped by the words that the viewer sees.
  const worded = source.fields.filter((field) => field.words).map((field) => field.name);
  // Translates single words and each word of a list. Numbers stay as they are, and a missing value
  // becomes null.
  const inWords = (value: ReportCell | undefined): ReportCell =>
    typeof value === 'string' ? word(value) : Array.isArray(value) ? value.map(word) : (value ?? null);
  const chosen = found.map((row): Row => ({
    ...row,
    ...Object.fromEntries(worded.map((name) => [name, inWords(row[name])])),
  }));
  const frame = { source: report.source, title: report.title, graph_type: report.graph_type };
  // The viewer can choose another field to sort by, but the direction remains the report's own.
  const order = asked.order_by || report.order_by;
  const items = order ? sorted(chosen, order, report.order) : chosen;
  // Readers of a grouped report's link only get the amounts that its total is made of.
  const withRows = !(shared && report.group_by);
  const fields = report.fields.filter(({ name }) => withRows || name === 'value');
  // The id column comes first here and in columnsOf. Both then follow the same fields, so label n
  // describes column n.
  const labels: ReportField[] = [{ name: 'id', value_type: 'int' }, ...fields];
  const columnsOf = (some: readonly Row[]): ReportCell[][] => [
    // Readers of a public link get row numbers instead of the records' keys.
    some.map((row, i) => (shared ? i + 1 : (row['key'] ?? row.id))),
    ...fields.map(({ name }) => some.map((row) => row[name] ?? null)),
  ];
  const plain = { ...frame, labels, group_by: report.group_by };
  if (!report.group_by)
    return {
      ...plain,
      grouped: false,
      view_mode: 'data',
      group_labels: [],
      values: { items: columnsOf(items) },
      data: {},
    };

  // A row belongs to one group only: a list such as ['a', 'b'] counts under 'a'. Empty values are
  // gathered under the translated 'none'.
  const groups = Map.groupBy(items, (row) => {
    const value = String([row[report.group_by] ?? ''].flat()[0] ?? '') || 'none';
    return value === 'none' ? word(value) : value;
  });
  const grouped = { ...plain, grouped: true, view_mode: 'graph_and_data' } as const;
  if (report.graph_type === 'line') {
    const values = Object.fromEntries([...groups].map(([name, some]) => [name, columnsOf(some)]));
    return { ...grouped, values, ...byPeriod(groups, report, viewing) };
  }
  // Groups refer to rows by their place in the sorted table. The lookup is by object, which works
  // because the groups hold the very rows of items.
  const places = new Map(items.map((row, i) => [row, i]));
  const group_rows = Object.fromEntries([...groups].map(([name, some]) => [name, some.map((row) => places.get(row)!)]));
  return {
    ...grouped,
    values: { items: columnsOf(items) },
    ...(withRows && { group_rows }),
    ...byGroup(source, groups, report, items, word),
  };
}

type Grouped = Pick<TableReport, 'group_labels' | 'data'>;

function byGroup(
  source: ReportSource,
  groups: Map<string, Row[]>,
  report: Definition,
  all: Row[],
  word: Viewing['word'],
): Grouped {
  const { measures = [] } = source;
  const conversion = report.group_by === 'conversion';
  // Stages keep the order of their board.
  const placeOf = ([row]: readonly Row[]): number => Number(row?.[`${report.group_by}_place`] ?? 0);
  // Sorting by the grouped field compares names. Otherwise the place decides, then the size:
  // without places, a group of 8 rows precedes one of 3.
  const inOrder = [...groups].sort(([a, one], [b, other]) =>
    report.order_by === report.group_by
      ? a.localeCompare(b, 'pt-BR') * (report.order === 'desc' ? -1 : 1)
      : placeOf(one) - placeOf(other) || other.length - one.length,
  );
  // A conversion begins with a row for all deals. The other groups are parts of it.
  const shown: [string, Row[]][] = conversion ? [[word('all'), all], ...inOrder] : inOrder;
  // The columns in group_values follow group_labels: name, quantity, measures and, for a
  // conversion, the percentage. The 100 belongs to the row for all deals, which is why percentages
  // gets only the other groups.
  return {
    group_labels: [
      { name: report.group_by, value_type: 'string' },
      { name: 'quantity', value_type: 'int' },
      ...measures.map(({ name, value_type }) => ({ name, value_type })),
      ...(conversion ? [{ name: 'percentage', value_type: 'percentage' } as const] : []),
    ],
    data: {
      items: {
        group_values: [
          shown.map(([name]) => name),
          shown.map(([, rows]) => rows.length),
          ...measures.map((measure) => shown.map(([, rows]) => measured(rows, measure))),
          ...(conversion
            ? [
                [
                  100,
                  ...percentages(
                    inOrder.map(([, rows]) => rows.length),
                    1,
                  ),
                ],
              ]
            : []),
        ],
      },
    },
  };
}

/**
 * Only numbers count: the average of 100, 200 and an empty value divides by 2, not 3. Without
 * numbers a sum still goes through sumMoney, while an average is null, as it would divide by zero.
 */
function measured(rows: readonly Row[], { name, how }: GroupMeasure): number | null {
  const values = rows.flatMap((row) => (typeof row[name] === 'number' ? [row[name]] : []));
  if (how === 'sum') return sumMoney(values);
  return values.length ? toCents(sumMoney(values) / values.length) : null;
}

/** For a line chart: the number of rows of each group in every month or year of the period. */
function byPeriod(
  groups: Map<string, Row[]>,
  report: Definition,
  { asked, today }: Viewing,
): Grouped & Pick<TableReport, 'periodicity'> {
  const periodicity = asked.periodicity === 'year' ? 'year' : 'month';
  const period: Period = periodAsked(asked, report.filters, today);
  // This must pick the same field as chosenRows, or rows would be counted by another date than the
  // one that selected them.
  const field = report.filters.findLast((filter) => isDateField(filter.field))?.field ?? 'created_at';
  const none = Object.fromEntries([...groups.keys()].map((name) => [name, 0]));
  // Each period needs its own copy of the zeros, or a row would count in all periods at once.
  // Starting from zero keeps empty periods in the chart: rows in January and March give 1, 0, 1.
  const counts = new Map(periodsWithin(period, periodicity).map((name) => [name, { ...none }]));
  for (const [name, rows] of groups)
    for (const row of rows) {
      const at = String(row[field]);
      const count = counts.get(periodName(agencyDay(at), periodicity));
      // A row whose month or year lies outside the period has no counter and is skipped.
      if (count) count[name]!++;
    }
  return {
    periodicity,
    group_labels: [{ name: report.group_by, value_type: 'string' }],
    data: Object.fromEntries([...counts].map(([name, count]) => [name, { group_values: [count] }])),
  };
}
