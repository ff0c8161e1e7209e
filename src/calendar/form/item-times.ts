import { addDays, daysBetween } from '#core/dates/day';
import { clockAt, instantOf } from '#core/dates/instant';
import type { CalendarItem } from '../calendar-item';
import { hoursAhead, spanOf } from '../item-days';

export type Times = Pick<CalendarItem, 'initial_date' | 'final_date' | 'all_day' | 'timezone'>;

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;

export function timesFrom(start: Date, end: Date, zone: string, all_day = false): Times {
  return {
    initial_date: start.toISOString(),
    final_date: end.toISOString(),
    all_day,
    timezone: hoursAhead(start, zone),
  };
}

/** One hour, which starts at the full or half hour before the moment. */
export function hourFrom(moment: Date, zone: string): Times {
  const past = Number(clockAt(moment, zone).time.slice(3, 5)) % 30;
  const start = moment.getTime() - past * MINUTE;
  return timesFrom(new Date(start), new Date(start + HOUR), zone);
}

/** Extends the times to whole days. Less than 24 hours become one day, also when they include midnight. */
export function wholeDays(times: Times, zone: string): Times {
  const { first, last } = spanOf(times, zone);
  const isShort = !times.all_day && Date.parse(times.final_date) - Date.parse(times.initial_date) < 24 * HOUR;
  return timesFrom(instantOf(first, '00:00', zone), instantOf(isShort ? first : last, '23:59', zone), zone, true);
}

/** Turns whole days back into hours: those from before, on the present day. */
export function withHours(times: Times, before: Times | undefined, zone: string): Times {
  const day = spanOf(times, zone).first;
  if (!before) return hourFrom(instantOf(day, '09:00', zone), zone);
  return withStart(before, instantOf(day, spanOf(before, zone).from, zone), zone);
}

/** Moves the start and, by as much, the end. */
export function withStart(times: Times, start: Date, zone: string): Times {
  if (!times.all_day) {
    const length = Math.max(0, Date.parse(times.final_date) - Date.parse(times.initial_date));
    return timesFrom(start, new Date(start.getTime() + length), zone);
  }
  const { first, last } = spanOf(times, zone);
  const { day } = clockAt(start, zone);
  const end = instantOf(addDays(day, daysBetween(first, last)), '23:59', zone);
  return timesFrom(instantOf(day, '00:00', zone), end, zone, true);
}

/** Moves the end. The form of a past item shows no start, so an earlier end moves the start too. */
export function withEnd(times: Times, end: Date, zone: string, happened: boolean): Times {
  const start = new Date(times.initial_date);
  return timesFrom(happened && end < start ? end : start, end, zone);
}
