import { type Day, isDay, toDay } from '#core/dates/day';

/** What a clock on the wall shows: the day and "15:30:00". */
export interface ClockTime {
  day: Day;
  time: string;
}

const MS_OF_DAY = 86_400_000;
const clocks = new Map<string, Intl.DateTimeFormat | undefined>();

/**
 * The instant that a server's time names. A text without a zone is UTC, and a number counts
 * milliseconds. Null for nothing and for what can't be read.
 */
export function readInstant(value: string | number | Date | null | undefined): Date | null {
  if (value === null || value === undefined || value === '') return null;
  const withoutZone =
    typeof value === 'string' && /^(\d{4}-\d{2}-\d{2})[T ](\d{2}:\d{2}(?::\d{2}(?:\.\d+)?)?)$/.exec(value.trim());
  const instant = new Date(withoutZone ? `${withoutZone[1]}T${withoutZone[2]}Z` : value);
  return Number.isNaN(instant.getTime()) ? null : instant;
}

/** What the clocks of a time zone show at an instant; without a zone, this device's clock. */
export function clockAt(instant: Date, timeZone?: string): ClockTime {
  const clock = timeZone && clockOf(timeZone);
  if (!clock) return { day: toDay(instant), time: instant.toTimeString().slice(0, 8) };
  const shown = Object.fromEntries(clock.formatToParts(instant).map(({ type, value }) => [type, value]));
  return {
    day: `${shown['year']}-${shown['month']}-${shown['day']}`,
    time: `${shown['hour']}:${shown['minute']}:${shown['second']}`,
  };
}

/**
 * What a date or time shows: an instant by the clocks of the time zone; a day, also one written with a
 * midnight of no zone ("2026-03-01T00:00:00"), as it stands. Null for what can't be read.
 */
export function readClock(value: string | number | Date | null | undefined, timeZone?: string): ClockTime | null {
  const day = typeof value === 'string' && value.replace(/[T ]00:00:00(\.0+)?$/, '');
  if (isDay(day)) return { day, time: '00:00:00' };
  const instant = readInstant(value);
  return instant && clockAt(instant, timeZone);
}

/**
 * The instant at which the clocks of a time zone show this day and time ("15:30"). A time that the
 * change to summer time skips is moved behind the change; of one that comes twice it is the first.
 */
export function instantOf(day: Day, time = '00:00', timeZone?: string): Date {
  const wanted = Date.parse(`${day}T${time}Z`);
  const candidates = [wanted - MS_OF_DAY, wanted + MS_OF_DAY].map((near) => wanted - offsetAt(near, timeZone));
  return new Date(candidates.find((instant) => instant + offsetAt(instant, timeZone) === wanted) ?? candidates[0]!);
}

/** Today, in a time zone or on this device's clock. */
export function today(timeZone?: string): Day {
  return clockAt(new Date(), timeZone).day;
}

function offsetAt(time: number, timeZone?: string): number {
  const { day, time: clockTime } = clockAt(new Date(time), timeZone);
  return Date.parse(`${day}T${clockTime}Z`) - Math.floor(time / 1000) * 1000;
}

/** Building a formatter costs far more than using it. A zone that nobody knows counts as none. */
function clockOf(timeZone: string): Intl.DateTimeFormat | undefined {
  if (!clocks.has(timeZone)) clocks.set(timeZone, makeClock(timeZone));
  return clocks.get(timeZone);
}

function makeClock(timeZone: string): Intl.DateTimeFormat | undefined {
  const figures = { month: '2-digit', day: '2-digit', hour: '2-digit', minute: '2-digit', second: '2-digit' } as const;
  try {
    return new Intl.DateTimeFormat('en-US', { timeZone, hourCycle: 'h23', year: 'numeric', ...figures });
  } catch {
    return undefined;
  }
}
