/*
 * Computes the date ranges of financial lists and moves them forwards or backwards. Both ends of a
 * period are inclusive. Ranges of whole months are stepped by months and others by days, so a
 * month stays a full month whatever its length.
 */
import {
  addDays,
  addMonths,
  type Day,
  daysBetween,
  firstOfMonth,
  lastOfMonth,
  monthsBetween,
  partsOf,
  weekdayOf,
} from '#core/dates/day';
import type { TransactionPeriodEnum } from '../financial-enums';

/** The first and last day of a financial list. */
export interface TransactionPeriod {
  start_at: Day;
  end_at: Day;
}

export const monthOf = (day: Day): TransactionPeriod => months(day, 0, 0);

/**
 * `first` and `last` are offsets from the month of `day`: -2 and 0 for 2026-03-31 give 2026-01-01
 * to 2026-03-31.
 */
function months(day: Day, first: number, last: number): TransactionPeriod {
  const month = firstOfMonth(day);
  return { start_at: addMonths(month, first), end_at: lastOfMonth(addMonths(month, last)) };
}

export function periodOf(kind: Exclude<TransactionPeriodEnum, 'choose_period'>, today: Day): TransactionPeriod {
  const { month } = partsOf(today);
  // Weeks start on Sunday, for which `weekdayOf` is 0.
  const sunday = addDays(today, -weekdayOf(today));
  return {
    today: { start_at: today, end_at: today },
    this_week: { start_at: sunday, end_at: addDays(sunday, 6) },
    this_month: monthOf(today),
    this_month_until_today: { start_at: firstOfMonth(today), end_at: today },
    last_three_months: months(today, -2, 0),
    next_three_months: months(today, 0, 2),
    current_year: months(today, 1 - month, 12 - month),
  }[kind];
}

/** The number of whole months, or 0 if the period begins or ends within a month. */
export function monthsIn({ start_at, end_at }: TransactionPeriod): number {
  if (start_at !== firstOfMonth(start_at) || end_at !== lastOfMonth(end_at)) return 0;
  return monthsBetween(start_at, end_at) + 1;
}

/** The next or previous period of the same length. */
export function shiftPeriod(period: TransactionPeriod, step: 1 | -1): TransactionPeriod {
  const count = monthsIn(period);
  // January to March, one step back: count is 3, so the offsets are -3 and -1, October to
  // December.
  if (count) return months(period.start_at, step * count, step * count + count - 1);
  // The added 1 counts the last day too: a week spans 6 days between its ends but moves by 7.
  const days = step * (daysBetween(period.start_at, period.end_at) + 1);
  return { start_at: addDays(period.start_at, days), end_at: addDays(period.end_at, days) };
}
