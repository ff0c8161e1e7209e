/*
 * Filters and sorts the rows of a report and names the months or years of its period. chosenRows
 * turns the saved filters and the viewer's choices into a list of tests, and a row must pass them
 * all and also fall within one governing period. That period comes from periodAsked, which other
 * results call too, so that they agree on the dates. The functions keep no state and return new
 * arrays.
 */
import { foldAccents } from '#core/texts/fold-accents';
import { type Day, partsOf, readDay } from '#core/dates/day';
import { isDateCondition, isDateField, type Period, type ReportFilter } from '#reports/report-filter';
import { firstPeriod, periodByCondition } from '#reports/report-period';
import type { ReportCell } from '#reports/report-view';
import { type Row, within } from '../sources/report-source.ts';
import type { StoredReport } from '../report-records.ts';

/** The viewer's choices, which narrow the saved report. */
export type ReportQuery = Partial<
  Record<'start_at' | 'end_at' | 'user' | 'periodicity' | 'order_by' | 'pipeline_group_id' | 'pipeline_id', string>
>;

/**
 * Both days must be readable to replace the report's period. With only a start or only an end, the
 * viewer's choice is ignored.
 */
export function periodAsked({ start_at, end_at }: ReportQuery, filters: readonly ReportFilter[], today: Day): Period {
  const [first, last] = [readDay(start_at), readDay(end_at)];
  return first && last ? [first, last] : firstPeriod(filters, today);
}

/**
 * An empty cell becomes [''], so callers can treat single values, lists and missing values alike.
 */
const listOf = (cell: ReportCell | undefined): string[] => [cell ?? ''].flat().map(String);

/** Whether a row passes a filter of the definition. */
function passes(
  { field, condition, value, value_type }: ReportFilter,
  today: Day,
  shown: (word: string) => string,
): (row: Row) => boolean {
  if (value_type === 'date') {
    const period = periodByCondition(condition, today);
    // An open-ended condition gets a distant day on its other side: "less_equal" 2026-03-10 runs
    // from 1000-01-01 to 2026-03-10. Other conditions use the day for both ends.
    const far: Period = [
      condition === 'less_equal' ? '1000-01-01' : value,
      condition === 'greater_equal' ? '9990-12-31' : value,
    ];
    // A date filter that yields neither a period nor a readable day lets every row through.
    if (!period && !(isDateCondition(condition) && readDay(value))) return () => true;
    const fits = within(period ?? far);
    return (row) => fits(row[field]);
  }
  // This must precede the number case, where an empty value would become the limit 0.
  if (value === '') return () => true;
  if (value_type === 'string') {
    const word = foldAccents(value);
    return (row) =>
      listOf(row[field]).some((text) => [text, shown(text)].some((one) => foldAccents(one).includes(word)));
  }
  if (value_type === 'number') {
    const limit = Number(value);
    const compare: Record<string, (amount: number) => boolean> = {
      greater_equal: (amount) => amount >= limit,
      less_equal: (amount) => amount <= limit,
      equal: (amount) => amount === limit,
    };
    // Number(null) is 0, so without the null check an empty amount would pass "less_equal" 100. An
    // unknown condition compares as "equal".
    return (row) => row[field] !== null && (compare[condition] ?? compare['equal']!)(Number(row[field]));
  }
  // For the cell ['a', 'b'], "different" from 'a' fails, as one match is enough. An empty cell
  // passes "different".
  return (row) => listOf(row[field]).includes(value) !== (condition === 'different');
}

/**
 * The rows of a report. The viewer's period and pipeline group replace those of the report's own filters. In a shared
 * report the filters still apply, so viewers can only narrow it.
 */
export function chosenRows(
  rows: readonly Row[],
  report: Pick<StoredReport, 'filters' | 'source'>,
  asked: ReportQuery,
  today: Day,
  shared: boolean,
  /** Translates the system's words into the viewer's language. */
  shown: (word: string) => string = (word) => word,
): Row[] {
  const { filters } = report;
  // The last date filter decides which field the period applies to. Earlier date filters remain
  // ordinary tests.
  const governing = filters.findLast((filter) => isDateField(filter.field));
  const field = governing?.field ?? 'created_at';
  const inPeriod = within(periodAsked(asked, filters, today));
  const group = asked.pipeline_group_id;
  const kept = filters.filter((filter) => {
    // The period already covers this filter, unless a shared report's viewer asked for other
    // dates. Then its own bounds must still hold.
    if (filter === governing) return shared && isDateCondition(filter.condition);
    return shared || filter.field !== 'pipeline_group' || filter.condition === 'different' || !group;
  });
  const tests = kept.map((filter) => passes(filter, today, shown));
  const [user, stage] = [asked.user, asked.pipeline_id].map((choice) => (choice === 'all' ? '' : choice));
  if (user) tests.push((row) => listOf(row['user_id']).includes(user));
  const staged = report.source === 'deal' || report.source === 'calendar';
  if (staged && group && group !== 'all') tests.push((row) => row['pipeline_group'] === group);
  if (staged && stage) tests.push((row) => row['pipeline'] === stage);
  // Cards, such as properties to be listed, are no deals: only a report on their own board shows them.
  const isOnBoard =
    (group && group !== 'all') || kept.some((one) => one.field === 'pipeline_group' && one.condition !== 'different');
  if (report.source === 'deal' && !isOnBoard) tests.push((row) => row['pipeline_type'] !== 'cards');
  return rows.filter((row) => inPeriod(row[field]) && tests.every((test) => test(row)));
}

const letters = new Intl.Collator('pt-BR', { numeric: true });

/** Sorts by a field. Rows without a value come last. */
export function sorted<T extends object>(rows: readonly T[], field: string, order: 'asc' | 'desc'): T[] {
  const direction = order === 'desc' ? -1 : 1;
  const valueOf = (row: T): ReportCell | undefined => {
    const value = (row as Record<string, ReportCell | undefined>)[field];
    return Array.isArray(value) ? value[0] : value;
  };
  const missing = (value: unknown): boolean => value === undefined || value === null || value === '';
  return rows.toSorted((a, b) => {
    const [one, other] = [valueOf(a), valueOf(b)];
    // This result isn't multiplied by the direction, so rows without a value stay last in
    // descending order too.
    if (missing(one) || missing(other)) return Number(missing(one)) - Number(missing(other));
    return (
      direction *
      (typeof one === 'number' && typeof other === 'number' ? one - other : letters.compare(String(one), String(other)))
    );
  });
}

/** The months or years within a period, as results name them: "03-2026", "2026". */
export function periodsWithin([first, last]: Period, periodicity: 'month' | 'year'): string[] {
  const [from, to] = [partsOf(first), partsOf(last)];
  const names = new Set<string>();
  // Months are counted from year 0, so a period can cross a year: 2025-11 to 2026-02 runs from
  // 24310 to 24313 and gives four names. By year, the set reduces them to "2025" and "2026".
  for (let month = from.year * 12 + from.month - 1; month <= to.year * 12 + to.month - 1; month++)
    names.add(periodName(`${Math.floor(month / 12)}-${String((month % 12) + 1).padStart(2, '0')}`, periodicity));
  return [...names];
}

export const periodName = (day: string, periodicity: 'month' | 'year'): string =>
  periodicity === 'year' ? day.slice(0, 4) : `${day.slice(5, 7)}-${day.slice(0, 4)}`;
