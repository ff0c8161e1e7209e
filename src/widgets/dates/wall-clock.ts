import { clockAt, type ClockTime, instantOf, readClock } from '#core/dates/instant';
import type { AnyDate } from './availability';

/** How a field reads the dates that a screen passes. */
export interface DateReading {
  /** The field shows the time, so every date is an instant. */
  hasTime: boolean;
  /** Texts are shown as written, even if they end with "Z" or an offset. */
  asWritten: boolean;
  timeZone: string;
}

const MIDNIGHT = '00:00:00';

/** The day and time that the field shows for a date. */
export function clockOf(date: AnyDate, { hasTime, asWritten, timeZone }: DateReading): ClockTime | null {
  // Without its zone and read as UTC, the text keeps its day and time.
  if (typeof date === 'string' && asWritten) return readClock(date.replace(/(Z|[+-]\d\d:\d\d)$/, ''), 'UTC');
  // Screens pass a day without a time as midnight on this device.
  const isDay = date instanceof Date && !hasTime && clockAt(date).time === MIDNIGHT;
  return readClock(date, isDay ? undefined : timeZone);
}

/** The reverse of `clockOf`: a `Date` for a shown day and time. */
export function dateAt({ day, time }: ClockTime, { hasTime, asWritten, timeZone }: DateReading): Date {
  return instantOf(day, time, asWritten || (!hasTime && time === MIDNIGHT) ? undefined : timeZone);
}

/** As `dateAt`, but the text that forms and records store. */
export function textAt(shown: ClockTime, reading: DateReading): string {
  return reading.asWritten ? `${shown.day}T${shown.time}` : dateAt(shown, reading).toISOString();
}
