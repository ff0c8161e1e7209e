import { type Day, isWithin } from '#core/dates/day';
import { readClock } from '#core/dates/instant';

/** A day as the hosts of date fields hold it: a text or a date object. */
export type AnyDate = string | Date | null | undefined;

export interface Limits {
  unavailableDates?: readonly AnyDate[] | null;
  minDate?: AnyDate;
  maxDate?: AnyDate;
}

const dayOf = (date: AnyDate): Day | undefined => readClock(date)?.day;

/**
 * Tells which days may be chosen. With a list of unavailable days only these are barred; otherwise a
 * day must lie between the two bounds, which count too. One bound alone limits nothing.
 */
export function availability({ unavailableDates, minDate, maxDate }: Limits): (day: Day) => boolean {
  if (unavailableDates?.length) {
    const barred = new Set(unavailableDates.map(dayOf));
    return (day) => !barred.has(day);
  }
  const [first, last] = [dayOf(minDate), dayOf(maxDate)];
  return (day) => !first || !last || isWithin(day, first, last);
}

/** Where a calendar opens: at the day, or at the bound that it lies beyond. */
export function nearestDay(day: Day, limits: Limits): Day {
  if (availability(limits)(day) || limits.unavailableDates?.length) return day;
  const first = dayOf(limits.minDate)!;
  return day < first ? first : dayOf(limits.maxDate)!;
}
