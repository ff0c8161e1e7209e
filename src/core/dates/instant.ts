import { type Day, isDay, toDay } from '#core/dates/day';

/** A day and a time such as "15:30:00", as a clock shows them. */
export interface ClockTime {
  day: Day;
  time: string;
}

const MS_OF_DAY = 86_400_000;
/** The time this many days ago, in milliseconds. */
export const daysAgo = (days: number): number => Date.now() - days * MS_OF_DAY;

/** Milliseconds that the time zone is ahead of UTC at this time. */
type Offset = (time: number) => number;
const clocks = new Map<string, Offset | undefined>();

/**
 * Reads a server's time. A text without a time zone is UTC, and a number is in milliseconds. Null for empty and invalid
 * values.
 */
export function readInstant(value: string | number | Date | null | undefined): Date | null {
  if (value === null || value === undefined || value === '') return null;
  const withoutZone =
    typeof value === 'string' && /^(\d{4}-\d{2}-\d{2})[T ](\d{2}:\d{2}(?::\d{2}(?:\.\d+)?)?)$/.exec(value.trim());
  const instant = new Date(withoutZone ? `${withoutZone[1]}T${withoutZone[2]}Z` : value);
  return Number.isNaN(instant.getTime()) ? null : instant;
}

/** The day and time of an instant in a time zone; the device's by default. */
export function clockAt(instant: Date, timeZone?: string): ClockTime {
  const offset = timeZone && clockOf(timeZone);
  if (!offset) return { day: toDay(instant), time: instant.toTimeString().slice(0, 8) };
  const shown = new Date(instant.getTime() + offset(instant.getTime())).toISOString();
  return { day: shown.slice(0, -14), time: shown.slice(-13, -5) };
}

/**
 * The day and time to show for a value. Instants are converted to the time zone. Days are not, even when they are
 * written with a midnight ("2026-03-01T00:00:00"). Null for invalid values.
 */
export function readClock(value: string | number | Date | null | undefined, timeZone?: string): ClockTime | null {
  const day = typeof value === 'string' && value.replace(/[T ]00:00:00(\.0+)?$/, '');
  if (isDay(day)) return { day, time: '00:00:00' };
  const instant = readInstant(value);
  return instant && clockAt(instant, timeZone);
}

/**
 * The instant of a day and time ("15:30") in a time zone. A time that daylight saving time skips becomes a later one;
 * of a time that occurs twice it is the first.
 */
export function instantOf(day: Day, time = '00:00', timeZone?: string): Date {
  const wanted = Date.parse(`${day}T${time}Z`);
  const candidates = [wanted - MS_OF_DAY, wanted + MS_OF_DAY].map((near) => wanted - offsetAt(near, timeZone));
  return new Date(candidates.find((instant) => instant + offsetAt(instant, timeZone) === wanted) ?? candidates[0]!);
}

/** Today in a time zone; the device's by default. */
export function today(timeZone?: string): Day {
  return clockAt(new Date(), timeZone).day;
}

function offsetAt(time: number, timeZone?: string): number {
  const { day, time: clockTime } = clockAt(new Date(time), timeZone);
  return Date.parse(`${day}T${clockTime}Z`) - Math.floor(time / 1000) * 1000;
}

/** Formatters are kept: creating one is much slower than using it. Unknown time zones give undefined. */
function clockOf(timeZone: string): Offset | undefined {
  if (!clocks.has(timeZone)) clocks.set(timeZone, makeClock(timeZone));
  return clocks.get(timeZone);
}

function makeClock(timeZone: string): Offset | undefined {
  try {
    const format = new Intl.DateTimeFormat('en-US', { timeZone, timeZoneName: 'longOffset' });
    return byDays((time) => {
      const [, sign, hours = 0, minutes = 0, seconds = 0] = /GMT(?:(.)(\d+):(\d+)(?::(\d+))?)?/.exec(
        format.format(time),
      )!;
      return (sign === '+' ? 1000 : -1000) * (+hours * 3600 + +minutes * 60 + +seconds);
    });
  } catch {
    return undefined;
  }
}

/**
 * Asks for the offset once per day instead of for each time: that is slow in long tables. Only days on which the offset
 * changes are asked for each time.
 */
function byDays(ask: Offset): Offset {
  const known = new Map<number, number>();
  const atStartOf = (day: number): number => known.get(day) ?? known.set(day, ask(day * MS_OF_DAY)).get(day)!;
  return (time) => {
    const day = Math.floor(time / MS_OF_DAY);
    return atStartOf(day) === atStartOf(day + 1) ? atStartOf(day) : ask(time);
  };
}
