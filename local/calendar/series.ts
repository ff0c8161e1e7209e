import { hoursAhead } from '#calendar/item-days';
import type { Recurring } from '#calendar/recurrence';
import { addDays, type Day, daysBetween } from '#core/dates/day';
import { clockAt, instantOf, today } from '#core/dates/instant';
import type { Services } from '#local/services';
import type { StoredTimes } from './calendar-changes.ts';
import {
  calendarRecords,
  calendarSeries,
  type ItemContent,
  type StoredItem,
  type StoredSeries,
} from './calendar-records.ts';
import { zoneOfItem } from './clocks.ts';
import { remindersBehind } from './reminders.ts';
import { seriesDays } from './series-days.ts';

/** Days for which items of an endless series are written ahead, and the rest at which more are written. */
const AHEAD = 730;
const RENEWED = 365;

type NewItem = Omit<StoredItem, 'db_id' | 'code'>;

export function newItem(content: ItemContent, times: StoredTimes, by: string, more: Partial<StoredItem> = {}): NewItem {
  const at = more.created_at ?? new Date().toISOString();
  return {
    ...content,
    ...times,
    done: false,
    status: 'active',
    visit_liked: null,
    series: null,
    // Skip reminders that would be due at once.
    reminded: remindersBehind({ ...times, all_day: content.all_day }),
    created_by: by,
    created_at: at,
    updated_at: at,
    ...more,
  };
}

/** Writes the items of a new series and returns the first one. */
export function startSeries(
  services: Services,
  database: string,
  recurring: Recurring,
  content: ItemContent,
  times: StoredTimes,
  by: string,
): StoredItem | undefined {
  const zone = zoneOfItem(services, { ...content, ...times, created_by: by });
  const [start, end] = [clockAt(new Date(times.initial_date), zone), clockAt(new Date(times.final_date), zone)];
  const series = calendarSeries(services).insert(database, {
    recurring,
    zone,
    first: start.day,
    moved: 0,
    start: start.time,
    end: end.time,
    days: daysBetween(start.day, end.day),
    content,
    created_by: by,
    told: 0,
    written: addDays(start.day, -1),
    ended: false,
  });
  writeAhead(services, database, series);
  return calendarRecords(services).page(database, { where: { series: series.db_id }, order: ['start'], limit: 1 })
    .rows[0];
}

/** Start and end of the item that the series has on this day, with the offset from UTC. */
export function timesOn(
  { zone, moved, start, end, days }: StoredSeries,
  day: Day,
): StoredTimes & Pick<ItemContent, 'timezone'> {
  const first = addDays(day, moved);
  const begins = instantOf(first, start, zone);
  return {
    initial_date: begins.toISOString(),
    final_date: instantOf(addDays(first, days), end, zone).toISOString(),
    timezone: hoursAhead(begins, zone),
  };
}

function writeAhead(services: Services, database: string, series: StoredSeries): void {
  const now = today(series.zone);
  const last = addDays(series.first > now ? series.first : now, AHEAD);
  let ended = true;
  for (const day of seriesDays(series.recurring, series.first)) {
    if (day > last) {
      ended = false;
      break;
    }
    if (day > series.written)
      calendarRecords(services).insert(
        database,
        newItem(series.content, timesOn(series, day), series.created_by, { series: series.db_id }),
      );
  }
  calendarSeries(services).update(database, series.db_id, { written: last, ended });
}

/** Writes further items of endless series. Call it before reading items. */
export function continueSeries(services: Services, database: string): void {
  const renewed = addDays(today(), RENEWED);
  services.db.forEach(calendarSeries(services).all(database, { ended: false, written: { to: renewed } }), (series) =>
    writeAhead(services, database, series),
  );
}
