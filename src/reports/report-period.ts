import { addDays, addMonths, type Day, firstOfMonth, isDay, lastOfMonth, weekdayOf } from '#core/dates/day';
import {
  dateFields,
  isDateCondition,
  isDateField,
  isPeriodKey,
  type Period,
  type PeriodKey,
  periodKeys,
  type ReportFilter,
} from '#reports/report-filter';

/** A filter on a single day opens the report with this many days before or after it. */
const DAYS_AROUND = 30;

/** The days of a named period; null for other conditions. Weeks begin on Sunday. */
export function periodByCondition(condition: string, today: Day): Period | null {
  return isPeriodKey(condition) ? PERIODS[condition](today) : null;
}

const PERIODS: Record<PeriodKey, (today: Day) => Period> = {
  today: (today) => [today, today],
  this_week: (today) => {
    const sunday = addDays(today, -weekdayOf(today));
    return [sunday, addDays(sunday, 6)];
  },
  this_month: (today) => [firstOfMonth(today), lastOfMonth(today)],
  last_three_months: (today) => [addMonths(firstOfMonth(today), -2), lastOfMonth(today)],
  last_month: (today) => [addMonths(firstOfMonth(today), -1), addDays(firstOfMonth(today), -1)],
  current_year: (today) => yearOf(Number(today.slice(0, 4))),
  last_year: (today) => yearOf(Number(today.slice(0, 4)) - 1),
};

const yearOf = (year: number): Period => [`${year}-01-01`, `${year}-12-31`];

/** The period around the day of a filter on an exact date; null without a day. */
export function periodByDateCondition({ condition, value }: Pick<ReportFilter, 'condition' | 'value'>): Period | null {
  if (!isDay(value)) return null;
  if (condition === 'equal') return [value, value];
  return condition === 'less_equal' ? [addDays(value, -DAYS_AROUND), value] : [value, addDays(value, DAYS_AROUND)];
}

/** The period that a report opens with: that of its last date filter, otherwise this month. */
export function firstPeriod(filters: readonly ReportFilter[] | null | undefined, today: Day): Period {
  const periods = (filters ?? [])
    .filter((filter) => isDateField(filter.field))
    .map((filter) =>
      isDateCondition(filter.condition) ? periodByDateCondition(filter) : periodByCondition(filter.condition, today),
    );
  return periods.findLast((period) => period !== null) ?? PERIODS.this_month(today);
}

/** The translation key that says which date the period applies to. */
export function periodTitle(filters: readonly ReportFilter[] | null | undefined): string {
  const field = filters?.map((filter) => filter.field).findLast(isDateField);
  return dateFields[field ?? 'created_at'];
}

/** The name of a period whose days today are these. */
export function periodKeyOf([first, last]: Period, today: Day): PeriodKey | undefined {
  return periodKeys.find((key) => PERIODS[key](today).join() === `${first},${last}`);
}

/**
 * The filter as the report form shows it. A date filter gets the days of its period: without a condition these are the
 * days of this month. A filter on an exact day stays as it is.
 */
export function withPeriod(filter: ReportFilter, today: Day): ReportFilter {
  if (filter.value_type !== 'date' || isDateCondition(filter.condition)) return filter;
  const period = periodByCondition(filter.condition || 'this_month', today);
  return period ? { ...filter, start_at: startOf(period[0]), end_at: startOf(period[1]) } : filter;
}

const startOf = (day: Day): string => `${day}T00:00:00.000Z`;
