/**
 * A day without a time, such as a due date, as the text "2026-03-01". It is never an instant, so it is the same day in
 * every time zone. Compare days with "<" and "===".
 */
export type Day = string;

const MS_OF_DAY = 86_400_000;
const DAY_TEXT = /^(\d{4})-(\d{2})-(\d{2})$/;

/** Month 1 is January. Null if the calendar has no such day. */
export function dayOf(year: number, month: number, day: number): Day | null {
  if (!(year >= 1000 && year <= 9999)) return null;
  const date = new Date(Date.UTC(year, month - 1, day));
  return date.getUTCMonth() === month - 1 && date.getUTCDate() === day ? textOf(date.getTime()) : null;
}

export function isDay(value: unknown): value is Day {
  const [, year, month, day] = (typeof value === 'string' && DAY_TEXT.exec(value)) || [];
  return !!year && dayOf(Number(year), Number(month), Number(day)) !== null;
}

/**
 * The day in a server's date field. Any time behind it is ignored: such fields mean a day, but some arrive as
 * "2026-03-01T00:00:00.000Z". Null if there is none.
 */
export function readDay(field: string | null | undefined): Day | null {
  const day = field?.slice(0, 10);
  return isDay(day) ? day : null;
}

/** Month 1 is January. */
export function partsOf(day: Day): { year: number; month: number; day: number } {
  const [year = 0, month = 0, date = 0] = day.split('-').map(Number);
  return { year, month, day: date };
}

/** The date object's day in the device's time zone. */
export function toDay(date: Date): Day {
  return textOf(Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()));
}

/** Midnight of the day in the device's time zone, for code that needs a date object. */
export function toDate(day: Day): Date {
  const { year, month, day: date } = partsOf(day);
  return new Date(year, month - 1, date);
}

export function addDays(day: Day, days: number): Day {
  return textOf(timeOf(day) + days * MS_OF_DAY);
}

/**
 * The same day of another month, or that month's last day if it is shorter: 31 January plus one month is 28 February.
 * Compute each date of a series from the first one; otherwise all dates after February fall on the 28th.
 */
export function addMonths(day: Day, months: number): Day {
  const { year, month, day: date } = partsOf(day);
  const length = new Date(Date.UTC(year, month + months, 0)).getUTCDate();
  return textOf(Date.UTC(year, month - 1 + months, Math.min(date, length)));
}

/** 29 February plus one year is 28 February. */
export function addYears(day: Day, years: number): Day {
  return addMonths(day, years * 12);
}

/**
 * The last day of a period of so many months: the day before the next period starts. A next period that would start on
 * a day that its month doesn't have starts on the first of the following month, so six months from 31 August end on 28
 * February.
 */
export function lastDayOf(start: Day, months: number): Day {
  const next = addMonths(start, months);
  return partsOf(next).day < partsOf(start).day ? next : addDays(next, -1);
}

/** The number of months from `start` that have begun on the day `last`. */
export function monthsBegun(start: Day, last: Day): number {
  let months = 0;
  while (addMonths(start, months) <= last) months++;
  return months;
}

/** The number of months between the months of two days. Negative if `to` is before `from`. */
export function monthsBetween(from: Day, to: Day): number {
  const [one, other] = [partsOf(from), partsOf(to)];
  return 12 * (other.year - one.year) + other.month - one.month;
}

export function firstOfMonth(day: Day): Day {
  return `${day.slice(0, 8)}01`;
}

export function lastOfMonth(day: Day): Day {
  return addDays(addMonths(firstOfMonth(day), 1), -1);
}

/** Negative if `to` is before `from`. */
export function daysBetween(from: Day, to: Day): number {
  return (timeOf(to) - timeOf(from)) / MS_OF_DAY;
}

/** 0 is Sunday. */
export function weekdayOf(day: Day): number {
  return new Date(timeOf(day)).getUTCDay();
}

/** `first` and `last` are included; a missing one means no limit. */
export function isWithin(day: Day, first?: Day | null, last?: Day | null): boolean {
  return (!first || day >= first) && (!last || day <= last);
}

function timeOf(day: Day): number {
  return Date.parse(`${day}T00:00:00Z`);
}

function textOf(time: number): Day {
  return new Date(time).toISOString().slice(0, 10);
}
