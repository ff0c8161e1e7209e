import { addDays, type Day } from '#core/dates/day';
import { clockAt, readInstant } from '#core/dates/instant';
import type { CalendarItem } from './calendar-item';

/** The common fields of items, holidays and stays. */
export type Dated = Pick<CalendarItem, 'initial_date' | 'all_day'> &
  Partial<Pick<CalendarItem, 'final_date' | 'timezone' | 'item_type'>>;

/** First and last day, with the local times of start and end ("15:30"). */
export interface Span {
  first: Day;
  last: Day;
  from: string;
  /** "24:00" when it ends at midnight after its last day. */
  to: string;
}

const HOUR = 3_600_000;

/** The local days and times of an entry in a time zone. Whole days are the same days in every zone. */
export function spanOf(entry: Dated, zone: string): Span {
  const start = readInstant(entry.initial_date) ?? new Date(0);
  const end = new Date(Math.max(start.getTime(), readInstant(entry.final_date)?.getTime() ?? 0));
  if (entry.all_day) {
    // Read at noon on the author's clock, so that an hour of summer time can't change the day.
    const dayAt = (instant: Date, hours: number): Day =>
      new Date(instant.getTime() + ((entry.timezone ?? 0) + hours) * HOUR).toISOString().slice(0, 10);
    const first = dayAt(start, entry.item_type === 'holiday' ? 0 : 12);
    const last = dayAt(end, -12);
    return { first, last: last > first ? last : first, from: '00:00', to: '24:00' };
  }
  const [opens, closes] = [clockAt(start, zone), clockAt(end, zone)];
  const [from, to] = [opens.time.slice(0, 5), closes.time.slice(0, 5)];
  return to === '00:00' && closes.day > opens.day
    ? { first: opens.day, last: addDays(closes.day, -1), from, to: '24:00' }
    : { first: opens.day, last: closes.day, from, to };
}

/** How many hours the time zone is ahead of UTC at this instant. */
export function hoursAhead(instant: Date, zone: string): number {
  const { day, time } = clockAt(instant, zone);
  return Math.round((Date.parse(`${day}T${time}Z`) - instant.getTime()) / 60_000) / 60;
}
