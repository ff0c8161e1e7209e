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

/** An hour, from the half hour in which the moment lies. */
export function hourAround(moment: Date, zone: string): Times {
  const past = Number(clockAt(moment, zone).time.slice(3, 5)) % 30;
  const start = (Math.floor(moment.getTime() / MINUTE) - past) * MINUTE;
  return timesFrom(new Date(start), new Date(start + HOUR), zone);
}

/**
 * From the first minute of its first day to the last minute of its last one. An hour around midnight becomes the day on
 * which it begins.
 */
export function wholeDays(times: Times, zone: string): Times {
  const { first, last } = spanOf(times, zone);
  const isShort = !times.all_day && Date.parse(times.final_date) - Date.parse(times.initial_date) < 24 * HOUR;
  return timesFrom(instantOf(first, '00:00', zone), instantOf(isShort ? first : last, '23:59', zone), zone, true);
}

/** No longer whole days: the hours that it had before, on the day that it has now. */
export function withHours(times: Times, before: Times | undefined, zone: string): Times {
  const day = spanOf(times, zone).first;
  if (!before) return hourAround(instantOf(day, '09:00', zone), zone);
  return withStart(before, instantOf(day, spanOf(before, zone).from, zone), zone);
}

/** The end moves along, so that the item stays as long as it was. */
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

/** Of what has happened already only the end is shown; its start never stays behind that. */
export function withEnd(times: Times, end: Date, zone: string, happened: boolean): Times {
  const start = new Date(times.initial_date);
  return timesFrom(happened && end < start ? end : start, end, zone);
}
