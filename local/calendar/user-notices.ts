import { spanOf } from '#calendar/item-days';
import { formatDate } from '#core/dates/date-format';
import { escapeHtml } from '#core/markup/escape-html';
import type { UserProfile } from '#core/user/user-profile';
import { contactRecords, type StoredContact } from '#local/contacts/contact-records';
import { knownContact } from '#local/contacts/contact-rights';
import { notify } from '#local/notifications/notifications';
import { placeFor } from '#local/properties/place-for';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import type { Services } from '#local/services';
import { languageOf, rulesIn, whoIsThere } from '#local/users/user-records';
import type { NotificationType } from '#notifications/notification';
import type { Letter } from './calendar-notices.ts';
import type { StoredItem, Told } from './calendar-records.ts';
import { zoneFor } from './clocks.ts';

/**
 * Notifies the responsible user. With the default type it says that the item begins now, or that it was planned for the
 * given day.
 */
export function notifyUser(
  services: Services,
  database: string,
  item: StoredItem,
  type: NotificationType = item.kind,
  day = '',
): void {
  const { db_id, kind, title, contact_id, all_day, initial_date, user } = item;
  const contact = contactFor(services, database, user, contact_id);
  notify(services, database, user, {
    type,
    title,
    description: escapeHtml([contact?.name, placeIn(services, database, item), day].filter(Boolean).join('\n')),
    hour: all_day
      ? 'all_day'
      : formatDate(initial_date, 'HH:mm', { timeZone: zoneFor(services, database, user, item) }),
    link: { type: 'Calendar', db_id, calendar_type: kind },
    ...(contact?.profile_image_url && { photo: contact.profile_image_url }),
  });
}

/** The contact as the user may see them. */
function contactFor(services: Services, database: string, user: string, id: number | null): StoredContact | undefined {
  const found = id ? contactRecords(services).get(database, id) : undefined;
  const profile = services.documents.get<UserProfile>('usersProfile', user);
  return found && profile && knownContact({ user: profile, rules: rulesIn(services, profile, database) }, found);
}

/** The place of the item as its responsible user may see it. */
function placeIn(services: Services, database: string, { location, properties, user }: StoredItem): string {
  const homes = properties.flatMap(({ id }) => propertyRecords(services).get(database, id) ?? []);
  return location?.address ?? homes.map((home) => placeFor(services, database, user, home)).join('\n');
}

type Time = Pick<Told, 'start' | 'end' | 'all_day'>;

/** Writes times of the item as the user reads them. */
function timeWriter(
  services: Services,
  database: string,
  user: string,
  item: StoredItem,
): (at: Time, hours?: boolean) => string {
  const language = languageOf(services, database, user);
  const timeZone = zoneFor(services, database, user, item);
  return (at, hours = !at.all_day) => {
    const { first } = spanOf({ ...item, all_day: at.all_day, initial_date: at.start, final_date: at.end }, timeZone);
    const day = formatDate(first, language.startsWith('en') ? 'EEE, MMM d' : 'EEE dd/MM', { language });
    return hours ? `${day}, ${formatDate(at.start, 'HH:mm', { timeZone })}` : day;
  };
}

/** Notifies the responsible user of a visit that one of its properties is no longer offered. */
export function notifyOfLostHome(services: Services, database: string, visit: StoredItem, home: StoredProperty): void {
  const { title, initial_date: start, final_date: end, all_day, user, db_id, kind } = visit;
  const time = timeWriter(services, database, user, visit)({ start, end, all_day });
  notify(services, database, user, {
    type: 'system',
    title: 'visited_home_lost',
    description: [escapeHtml(title), time, escapeHtml(placeFor(services, database, user, home))].join('\n'),
    link: { type: 'Calendar', db_id, calendar_type: kind },
  });
}

/** Notifies the responsible user that a contact's address took no e-mail about the item. */
export function notifyOfLostMail(services: Services, database: string, contact: number, { item, news }: Letter): void {
  const { title, initial_date: start, final_date: end, all_day, user, db_id, kind } = item;
  const time = timeWriter(services, database, user, item)({ start, end, all_day });
  const name = contactFor(services, database, user, contact)?.name ?? '';
  notify(services, database, user, {
    type: 'system',
    title: 'email_not_delivered',
    description: [escapeHtml(name), escapeHtml(title), time].filter(Boolean).join('\n'),
    // A canceled item may be deleted.
    ...(news !== 'called_off' && { link: { type: 'Calendar', db_id, calendar_type: kind } }),
  });
}

/** Notifies a user of what another user's act on an item means for them. */
export function notifyOfNews(
  services: Services,
  database: string,
  user: string,
  { news, item, was, further }: Letter,
): void {
  const write = timeWriter(services, database, user, item);
  const { title, initial_date: start, final_date: end, all_day, db_id, kind } = item;
  const now = { start, end, all_day };
  if (news === 'planned') return notifyUser(services, database, item, kind, write(now, false));
  const [before, after] = [write(was ?? now), write(news === 'moved' ? now : (was ?? now))];
  const lines = [
    escapeHtml(title),
    before !== after && `<s>${before}</s>`,
    further ? `${after} …` : after,
    news === 'moved' && escapeHtml(placeIn(services, database, item)),
  ];
  // Users who have left needn't know that they aren't expected.
  if (news !== 'moved' && whoIsThere(services, database, [user]) !== user) return;
  notify(services, database, user, {
    type: 'system',
    title: { moved: 'appointment_moved', called_off: 'appointment_called_off', left: 'appointment_passed_on' }[news],
    description: lines.filter(Boolean).join('\n'),
    ...(news === 'moved' && { link: { type: 'Calendar', db_id, calendar_type: kind } }),
  });
}
