/*
 * Works out the Brazilian bank holidays of a year and uses them to find working days. The fixed
 * dates and the offsets from Easter are merged into one map per year, which is kept for later
 * calls. The working-day check looks up the year of the day it is given, so the searches that step
 * day by day can cross into another year.
 */
import { addDays, type Day, partsOf, weekdayOf } from '#core/dates/day';

/** National holidays on which Brazilian banks are closed. 31 December counts as a working day: payments are cleared. */
const FIXED = {
  new_year: '01-01',
  tiradentes: '04-21',
  labor_day: '05-01',
  independence: '09-07',
  our_lady_of_aparecida: '10-12',
  all_souls: '11-02',
  republic: '11-15',
  black_consciousness: '11-20',
  christmas: '12-25',
} as const;

/** Days from Easter Sunday. */
const MOVING = {
  carnival_monday: -48,
  carnival_tuesday: -47,
  good_friday: -2,
  easter: 0,
  corpus_christi: 60,
} as const;

export type BankHoliday = keyof typeof FIXED | keyof typeof MOVING;

/** Easter Sunday in the Gregorian calendar. */
export function easterOf(year: number): Day {
  // For 2026, `golden` is 12, `full` is 12 and `weekday` is 4, so the result is 8 days after 28
  // March: 5 April.
  const century = Math.floor(year / 100);
  const golden = year % 19;
  const moon = (19 * golden + century - Math.floor(century / 4) - Math.floor((8 * century + 13) / 25) + 15) % 30;
  const full = moon - Math.floor(moon / 28) * (1 - Math.floor(29 / (moon + 1)) * Math.floor((21 - golden) / 11));
  const weekday = (year + Math.floor(year / 4) + full + 2 - century + Math.floor(century / 4)) % 7;
  return addDays(`${year}-03-28`, full - weekday);
}

const known = new Map<number, ReadonlyMap<Day, BankHoliday>>();

export function bankHolidaysOf(year: number): ReadonlyMap<Day, BankHoliday> {
  const found = known.get(year);
  if (found) return found;
  const easter = easterOf(year);
  // Moving holidays come last, so they win a shared date: 21 April 2000 is stored as
  // `good_friday`, not `tiradentes`.
  const days = new Map<Day, BankHoliday>([
    ...entriesOf(FIXED).map(([name, day]) => [`${year}-${day}`, name] as const),
    ...entriesOf(MOVING).map(([name, days_]) => [addDays(easter, days_), name] as const),
  ]);
  known.set(year, days);
  return days;
}

const entriesOf = <K extends string, V>(table: Record<K, V>): [K, V][] => Object.entries(table) as [K, V][];

/**
 * Sunday is 0 and Saturday is 6, so only weekends leave no remainder.
 */
export const isWorkingDay = (day: Day): boolean =>
  weekdayOf(day) % 6 !== 0 && !bankHolidaysOf(partsOf(day).year).has(day);

/** The day itself if it is a working day, else the next one. */
export function workingDayFrom(day: Day): Day {
  let next = day;
  while (!isWorkingDay(next)) next = addDays(next, 1);
  return next;
}

/**
 * Never returns the day itself: 2026-04-06 gives 2026-04-02, before Good Friday and the weekend.
 */
export function workingDayBefore(day: Day): Day {
  let last = addDays(day, -1);
  while (!isWorkingDay(last)) last = addDays(last, -1);
  return last;
}
