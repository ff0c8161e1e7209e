/*
 * Turns a calendar item as clients send it into the content, times and recurrence to be stored.
 * `contentOf` lays the request over the present content, and on the way checks the links,
 * contacts, properties and user that it names. `timesOf` and `recurringOf` read their own fields
 * of the same request. What the item already refers to is treated more leniently than what is new,
 * since the user who saves may not have access to all of it. Requests that can't be accepted end
 * in `refuse`.
 */
import type { CalendarItemKind } from '#calendar/calendar-enums';
import type { CalendarGuest, CalendarItem, CalendarLink } from '#calendar/calendar-item';
import { frequencies, type Recurring } from '#calendar/recurrence';
import { isDay } from '#core/dates/day';
import { readInstant } from '#core/dates/instant';
import type { UserProfile } from '#core/user/user-profile';
import { contactRecords } from '#local/contacts/contact-records';
import { requireLinkable } from '#local/contacts/contact-rights';
import { findDeal } from '#local/deals/deal-codes';
import { clientOf } from '#local/deals/deal-rights';
import { propertyRecords } from '#local/properties/property-records';
import { requireLinkableProperties } from '#local/properties/property-rights';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import { allows } from '#local/rest/rights';
import { refuseField } from '#local/rest/shapes';
import type { Services } from '#local/services';
import { parentOf } from '#local/timeline/timeline-parents';
import { accountIn } from '#local/users/user-records';
import type { ItemContent, StoredItem } from './calendar-records.ts';
import { knownTexts } from './calendar-rights.ts';

/** An item as clients send it. Timeline cards send their shortened copy, which has `calendar_id`. */
export type SentItem = Partial<CalendarItem> & { calendar_id?: string | number };
export type StoredTimes = Pick<StoredItem, 'initial_date' | 'final_date'>;

/**
 * Stored channels follow this order, whatever order the client sent, and others are dropped.
 */
const CHANNELS = ['email', 'whatsapp'];
const LINKS: readonly CalendarLink['type'][] = ['Deal', 'Lease', 'Contract'];

/** The item's content after a request: missing fields keep their values. */
export function contentOf(
  services: Services,
  call: Pick<Call, 'database' | 'user' | 'rules'>,
  sent: SentItem,
  before: ItemContent,
): ItemContent {
  const {
    title,
    description,
    all_day,
    timezone,
    parent,
    links_timeline,
    properties,
    location,
    notification_by,
    guests,
    show_observations,
  } = sent;
  const { database, user } = call;
  // An omitted list keeps the stored links, whereas an empty one removes them all. The checks
  // below need the settled list.
  const links = links_timeline ? linksOf(links_timeline, before.links) : before.links;
  requireLinked(services, call, links, before.links);
  // The clients of linked deals are passed to `requireLinkable` beside the contacts that the item
  // already has. Links of other types contribute null.
  const clients = links.map(({ type, link_id }) =>
    type === 'Deal' ? clientOf(call, findDeal(services, database, link_id)) : null,
  );
  // Only an undefined parent keeps the contact; one without a key clears it.
  const contact_id = parent === undefined ? before.contact_id : contactOf(services, database, parent);
  const guestKeys = (some: ItemContent['guests'] = []): string[] => some.map(({ contact_id }) => contact_id);
  requireLinkable(
    services,
    call,
    [parent?.db_id, ...guestKeys(guests)],
    [before.contact_id, ...guestKeys(before.guests), ...clients],
  );
  // A form sends back the texts that it was shown, from which hidden names may be cut. Unchanged ones stay as stored.
  const shown = knownTexts(services, call, before);
  // If "Visita Ana" is stored and the user was shown "Visita", sending "Visita" keeps "Visita
  // Ana", while "Visita 2" replaces it. Null empties the text.
  const text = (value: unknown, field: keyof typeof shown): string =>
    value === undefined || value === shown[field] ? before[field] : String(value ?? '');
  requireLinkableProperties(
    services,
    call,
    (properties ?? []).map(({ db_id }) => db_id),
    before.properties.map(({ id }) => id),
  );
  // The kind can't be changed by a request. A location object without an address clears the place,
  // but a missing location keeps it. If neither the request nor the item names a user, the caller
  // becomes the item's user.
  return {
    kind: before.kind,
    title: text(title, 'title'),
    description: text(description, 'description'),
    all_day: all_day ?? before.all_day,
    timezone: Number(timezone ?? before.timezone) || 0,
    contact_id,
    links,
    properties: properties ? propertiesOf(services, database, properties, before) : before.properties,
    location: location
      ? location.address
        ? { address: location.address, name: location.name, coordinates: location.coordinates }
        : null
      : before.location,
    notification_by: notification_by
      ? CHANNELS.filter((channel) => notification_by.includes(channel))
      : before.notification_by,
    guests: guests ? guestsOf(guests, before.guests) : before.guests,
    user: sent.user ? memberOf(services, database, sent.user.uid ?? '') : before.user || user.uid,
    show_observations: show_observations ?? before.show_observations,
  };
}

/**
 * A complete content in which only the kind is decided, so that `contentOf` can lay a first
 * request over it just as over a stored item.
 */
export function emptyContent(kind: CalendarItemKind): ItemContent {
  return {
    kind,
    title: '',
    description: '',
    all_day: false,
    timezone: 0,
    contact_id: null,
    links: [],
    properties: [],
    location: null,
    notification_by: [],
    guests: [],
    user: '',
    show_observations: false,
  };
}

/** The item's times. Without an end, a new item takes no time and a moved one keeps its length. */
export function timesOf({ initial_date, final_date }: SentItem, before?: StoredTimes): StoredTimes {
  const start = readInstant(initial_date ?? before?.initial_date) ?? refuse(400, 'Parameter "initial_date" is invalid');
  // The stored end is ignored when only a new start is sent, because it belongs to the old start.
  // An item from 10:00 to 11:30 that is moved to 14:00 then ends at 15:30, by the length computed
  // below.
  const given = readInstant(final_date ?? (initial_date && before ? undefined : before?.final_date));
  const length = before ? Date.parse(before.final_date) - Date.parse(before.initial_date) : 0;
  const end = given ?? new Date(start.getTime() + length);
  // An end equal to the start passes, as it must for a new item sent without an end.
  if (end < start) refuse(400, 'Parameter "final_date" must be after "initial_date"');
  return { initial_date: start.toISOString(), final_date: end.toISOString() };
}

/** Undefined for an item that doesn't repeat. */
export function recurringOf({ recurring }: SentItem): Recurring | undefined {
  const freq = frequencies.find((one) => one === recurring?.freq);
  if (!freq) return undefined;
  const { interval, until, count, by_day } = recurring as Recurring;
  // Gives a whole number from 1 to 999: 2.7 becomes 2, -3 and unreadable values become 1, and 5000
  // becomes 999. An interval or count of 0 doesn't get here, as it is left out below.
  const whole = (value: unknown): number => Math.min(Math.max(Math.trunc(Number(value)) || 1, 1), 999);
  const day = until?.slice(0, 10);
  return {
    freq,
    ...(interval && { interval: whole(interval) }),
    until: isDay(day) ? day : '',
    ...(count && { count: whole(count) }),
    by_day: Array.isArray(by_day) ? by_day.map(String) : [],
  };
}

function contactOf(services: Services, database: string, parent: CalendarItem['parent']): number | null {
  if (!parent?.db_id) return null;
  return contactRecords(services).get(database, parent.db_id)?.db_id ?? refuse(404, 'contactNotFound');
}

/**
 * Forms send an entry for each type of link, with an empty key where there is none. Known links stay as stored: the
 * user who saves the item may not see their titles.
 */
function linksOf(links: readonly CalendarLink[], there: ItemContent['links']): ItemContent['links'] {
  // The sent list decides which links remain, so a known link that is missing from it is removed.
  // Keys are compared as strings, so that 12 and "12" are the same link.
  return links.flatMap(({ type, link_id, title }) => {
    if (!link_id || !LINKS.includes(type)) return [];
    const link = { type, link_id: String(link_id), title: title ?? '' };
    return there.find((known) => isSame(known, link)) ?? link;
  });
}

const isSame = (one: ItemContent['links'][number], other: ItemContent['links'][number]): boolean =>
  one.type === other.type && one.link_id === other.link_id;

/** Refuses new links to records that the user may not see: an item shows their names, and appears in their histories. */
function requireLinked(
  services: Services,
  call: Pick<Call, 'database' | 'user' | 'rules'>,
  links: ItemContent['links'],
  there: ItemContent['links'],
): void {
  // Links that the item already has are skipped, so a user without access to one of those records
  // can still save the item.
  for (const link of links) {
    if (there.some((known) => isSame(known, link))) continue;
    const record = parentOf(services, call, link.type, link.link_id);
    if (record && !allows(record.level, 'read')) refuse(403, 'notPermitted');
  }
}

function propertiesOf(
  services: Services,
  database: string,
  sent: CalendarItem['properties'],
  before: ItemContent,
): ItemContent['properties'] {
  // Ids without a property record are dropped silently, unless the item already has them. A known
  // property keeps its visitor's opinion when none is sent.
  return sent.flatMap(({ db_id, visit_liked }) => {
    const id = Number(db_id);
    const known = before.properties.find((property) => property.id === id);
    if (!known && !propertyRecords(services).get(database, id)) return [];
    return { id, visit_liked: opinionOf(visit_liked, known?.visit_liked) };
  });
}

/** Whether the visitor liked it: true, false, or null for no opinion. */
export function opinionOf(sent: unknown, before: boolean | null = null): boolean | null {
  // Undefined means not sent and keeps the earlier opinion; null is sent on purpose to withdraw
  // it.
  return sent === undefined ? before : sent === null ? null : Boolean(sent);
}

/** Known guests stay as stored: the user who saves the item may not see their names. */
function guestsOf(guests: readonly CalendarGuest[], there: ItemContent['guests']): ItemContent['guests'] {
  // A guest leaves the item either by the action `DELETE` or by missing from the list. Only new
  // guests need a type.
  return guests.flatMap(({ action, contact_id, name, type }) => {
    const known = there.find((guest) => guest.contact_id === String(contact_id));
    return action === 'DELETE'
      ? []
      : (known ?? { contact_id: String(contact_id), name, type: type || refuseField('guests.type') });
  });
}

/**
 * A user without a profile and one without an account in this database get the same 404.
 */
function memberOf({ documents }: Services, database: string, uid: string): string {
  const profile = documents.get<UserProfile>('usersProfile', uid);
  return profile && accountIn(profile, database) ? uid : refuse(404, 'user_not_found');
}
