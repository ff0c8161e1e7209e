import { clockAt, type ClockTime, instantOf, readClock } from '#core/dates/instant';
import type { AnyDate } from './availability';

/** How a field takes the dates that a screen passes. */
export interface DateReading {
  /** The time is shown too, so every date is an instant. */
  hasTime: boolean;
  /** A text names the day and time of the clock, though it may end like an instant. */
  asWritten: boolean;
  timeZone: string;
}

const MIDNIGHT = '00:00:00';

/** What the clock on the wall shows at a date. */
export function clockOf(date: AnyDate, { hasTime, asWritten, timeZone }: DateReading): ClockTime | null {
  // Read as UTC, a text without its zone keeps its figures.
  if (typeof date === 'string' && asWritten) return readClock(date.replace(/(Z|[+-]\d\d:\d\d)$/, ''), 'UTC');
  // Screens hold a day without a time as this device's midnight.
  const isDay = date instanceof Date && !hasTime && clockAt(date).time === MIDNIGHT;
  return readClock(date, isDay ? undefined : timeZone);
}

/** The date object for what the clock on the wall is to show. */
export function dateAt({ day, time }: ClockTime, { hasTime, asWritten, timeZone }: DateReading): Date {
  return instantOf(day, time, asWritten || (!hasTime && time === MIDNIGHT) ? undefined : timeZone);
}

/** The text of that date, as forms and records hold it. */
export function textAt(shown: ClockTime, reading: DateReading): string {
  return reading.asWritten ? `${shown.day}T${shown.time}` : dateAt(shown, reading).toISOString();
}
