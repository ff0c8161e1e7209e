import { formatDate } from '#core/dates/date-format';
import { clockAt } from '#core/dates/instant';
import { escapeHtml } from '#core/markup/escape-html';
import type { UserProfile } from '#core/user/user-profile';
import { contactRecords } from '#local/contacts/contact-records';
import { knownContact } from '#local/contacts/contact-rights';
import { notify } from '#local/notifications/notifications';
import { placeFor } from '#local/properties/place-for';
import { propertyRecords } from '#local/properties/property-records';
import type { Services } from '#local/services';
import { rulesIn } from '#local/users/user-records';
import type { NotificationType } from '#notifications/notification';
import { calendarRecords, type StoredItem } from './calendar-records.ts';
import { zoneFor } from './clocks.ts';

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

/** Notifies the responsible user that their item was canceled. */
export function notifyUserCanceled(services: Services, database: string, item: StoredItem): void {
  const { title, all_day, initial_date, user } = item;
  const timeZone = zoneFor(services, database, user, item);
  notify(services, database, user, {
    type: 'system',
    title: 'appointment_called_off',
    description: escapeHtml(`${title}\n${formatDate(initial_date, all_day ? 'dd/MM' : 'dd/MM, HH:mm', { timeZone })}`),
  });
}

/** Notifies the responsible user. With the default type it says that the item was planned or begins now. */
export function notifyUser(
  services: Services,
  database: string,
  item: StoredItem,
  type: NotificationType = item.kind,
): void {
  const { db_id, kind, title, contact_id, properties, location, all_day, initial_date, user } = item;
  const found = contact_id ? contactRecords(services).get(database, contact_id) : undefined;
  const profile = services.documents.get<UserProfile>('usersProfile', user);
  const contact =
    found && profile && knownContact({ user: profile, rules: rulesIn(services, profile, database) }, found);
  const home = properties[0] && propertyRecords(services).get(database, properties[0].id);
  const place = location?.address ?? (home && placeFor(services, database, user, home));
  notify(services, database, user, {
    type,
    title,
    description: escapeHtml([contact?.name, place].filter(Boolean).join('\n')),
    hour: all_day
      ? 'all_day'
      : clockAt(new Date(initial_date), zoneFor(services, database, user, item)).time.slice(0, 5),
    link: { type: 'Calendar', db_id, calendar_type: kind },
    ...(contact?.profile_image_url && { photo: contact.profile_image_url }),
  });
}
