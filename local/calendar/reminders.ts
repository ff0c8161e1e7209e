import type { Services } from '#local/services';
import type { NotificationType } from '#notifications/notification';
import { calendarRecords, type StoredItem } from './calendar-records.ts';
import { notifyUser } from './user-notices.ts';

const HOUR = 3_600_000;
/** Reminders come a day before, an hour before and at the start. The last one has the item's kind as its type. */
const REMINDERS: readonly [before: number, type?: NotificationType][] = [
  [24 * HOUR, 'reminder_tomorrow'],
  [HOUR, 'reminder_shortly'],
  [0],
];
/** Reminders of whole-day items assume a start at 9:00. */
const MORNING = 9 * HOUR;
/** Reminders that are later than this are dropped. */
const TOO_LATE = HOUR;

export const timeOf = ({ initial_date, all_day }: Pick<StoredItem, 'initial_date' | 'all_day'>): number =>
  Date.parse(initial_date) + (all_day ? MORNING : 0);

/** How many of the item's reminders are due or past at `now`. */
export function remindersBehind(item: Pick<StoredItem, 'initial_date' | 'all_day'>, now = Date.now()): number {
  return REMINDERS.filter(([before]) => timeOf(item) - before <= now).length;
}

/** Sends the reminders that are due, in all agencies. */
export function remind(services: Services, now = Date.now()): void {
  const records = calendarRecords(services);
  const [from, to] = [now - MORNING - TOO_LATE, now + REMINDERS[0]![0]].map((time) => new Date(time).toISOString());
  for (const { id: database } of services.documents.find('parameters'))
    services.db.forEach(records.all(database, { open: true, start: { from: from!, to: to! } }), (item) => {
      const reminded = remindersBehind(item, now);
      if (reminded <= item.reminded) return;
      records.update(database, item.db_id, { reminded });
      if (timeOf(item) > now - TOO_LATE) notifyUser(services, database, item, REMINDERS[reminded - 1]![1]);
    });
}
