import { addDays, type Day } from '#core/dates/day';
import { clockAt, readInstant } from '#core/dates/instant';
import type { CalendarItem } from './calendar-item';

/** What items, holidays and stays have in common. */
export type Dated = Pick<CalendarItem, 'initial_date' | 'all_day'> &
  Partial<Pick<CalendarItem, 'final_date' | 'timezone' | 'item_type'>>;

/** The days that something covers, and what the clock shows at its start and end ("15:30"). */
export interface Span {
  first: Day;
  last: Day;
  from: string;
  /** "24:00" for what ends with its last day. */
  to: string;
}

const HOUR = 3_600_000;

/** When something takes place for a person in this time zone. Whole days are the same days everywhere. */
export function spanOf(entry: Dated, zone: string): Span {
  const start = readInstant(entry.initial_date) ?? new Date(0);
  const end = new Date(Math.max(start.getTime(), readInstant(entry.final_date)?.getTime() ?? 0));
  if (entry.all_day) {
    // Read at noon by the maker's clock, so that an hour of summer time changes no day.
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

/** How many hours the clocks of a time zone are ahead of UTC at an instant. */
export function hoursAhead(instant: Date, zone: string): number {
  const { day, time } = clockAt(instant, zone);
  return Math.round((Date.parse(`${day}T${time}Z`) - instant.getTime()) / 60_000) / 60;
}
