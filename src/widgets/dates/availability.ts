import { type Day, isWithin } from '#core/dates/day';
import { readClock } from '#core/dates/instant';

/** A day as screens pass it to date fields. */
export type AnyDate = string | Date | null | undefined;

export interface Limits {
  unavailableDates?: readonly AnyDate[] | null;
  minDate?: AnyDate;
  maxDate?: AnyDate;
}

const dayOf = (date: AnyDate): Day | undefined => readClock(date)?.day;

/**
 * Returns a function that tells whether a day may be chosen. With `unavailableDates`, all other days may be. Otherwise
 * the day must lie between `minDate` and `maxDate`, both included; one of them alone limits nothing.
 */
export function availability({ unavailableDates, minDate, maxDate }: Limits): (day: Day) => boolean {
  if (unavailableDates?.length) {
    const barred = new Set(unavailableDates.map(dayOf));
    return (day) => !barred.has(day);
  }
  const [first, last] = [dayOf(minDate), dayOf(maxDate)];
  return (day) => !first || !last || isWithin(day, first, last);
}

/** The day itself if it may be chosen, else the nearer limit. */
export function nearestDay(day: Day, limits: Limits): Day {
  if (availability(limits)(day) || limits.unavailableDates?.length) return day;
  const first = dayOf(limits.minDate)!;
  return day < first ? first : dayOf(limits.maxDate)!;
}
