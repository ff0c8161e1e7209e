import { addDays, addMonths, type Day, daysBetween, lastOfMonth, monthsBetween, partsOf } from '#core/dates/day';
import { toCents } from '#core/money/money';

/** The number of months between the days, counted from any day of the month; undefined if they aren't whole months. */
export function wholeMonths(start: Day, end: Day): number | undefined {
  const next = addDays(end, 1);
  const months = monthsBetween(start, next);
  return addMonths(start, months) === next ? months : undefined;
}

/** The rent for a period. Days outside whole months cost their share of the calendar month that they are in. */
export function rentFor(monthly: number, start: Day, end: Day): number {
  const months = wholeMonths(start, end);
  if (months !== undefined) return toCents(monthly * months);
  let share = 0;
  for (let month = start; month <= end; month = addDays(lastOfMonth(month), 1)) {
    const last = lastOfMonth(month);
    share += (daysBetween(month, last < end ? last : end) + 1) / partsOf(last).day;
  }
  return toCents(monthly * share);
}
