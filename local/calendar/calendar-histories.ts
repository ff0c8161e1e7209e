/*
 * Keeps the histories of contacts, properties, deals, leases and contracts in step with calendar
 * items. `updateHistories` decides which items of a series to show, and `writeEntries` replaces an
 * item's entries by removing those filed under its id and telling them anew. A series remembers in
 * `told` which open item its histories show, so that the next update knows what to take out. The
 * remaining functions derive the records, details and links of an entry from the stored item.
 */
import { isMeeting } from '#calendar/appointment-kinds';
import type { CalendarLink } from '#calendar/calendar-item';
import { spanOf } from '#calendar/item-days';
import { contactRecords, type StoredContact } from '#local/contacts/contact-records';
import { propertyRecords } from '#local/properties/property-records';
import type { Services } from '#local/services';
import {
  type HistoryEntry,
  type HistoryLink,
  type HistoryParent,
  historyRecords,
  linkTo,
  tellHistory,
} from '#local/timeline/history';
import { namesContract, namesLease } from '#local/timeline/timeline-parents';
import type { ActivityDetails } from '#timeline/timeline-item';
import { calendarRecords, calendarSeries, isOpen, type StoredItem } from './calendar-records.ts';
import { timeOf } from './reminders.ts';

type Store = Pick<Services, 'db'>;

/**
 * The order of the keys counts too: `linkOf` ranks an item's links by it.
 */
const PARENTS: Readonly<Record<CalendarLink['type'], HistoryParent>> = {
  Deal: 'deal',
  Lease: 'lease',
  Contract: 'contract',
};

/**
 * Writes an item's present state into the histories of its records. Of a series they show only the next open item, and
 * those that are done or canceled.
 */
export function updateHistories(services: Store, database: string, item: StoredItem): void {
  // An open item of a series isn't written for its own sake, only if it turns out to be the next
  // one below.
  if (!item.series || !isOpen(item)) writeEntries(services, database, item);
  const series = item.series && calendarSeries(services).get(database, item.series);
  if (!series) return;
  const records = calendarRecords(services);
  const [next] = records.page(database, {
    where: { series: series.db_id, open: true },
    order: ['start'],
    limit: 1,
  }).rows;
  const told = records.get(database, series.told);
  // Say item 5 is told and 6 follows. If 5 is done, its entry stays as a record and 6 is added. If
  // 5 is moved behind 6, it is still open, so its entry is removed. A told item that no longer
  // exists is removed too.
  if (series.told !== next?.db_id && (!told || isOpen(told))) removeFromHistories(services, database, series.told);
  if (next) writeEntries(services, database, next);
  // 0 stands for no open item left to tell.
  calendarSeries(services).update(database, series.db_id, { told: next?.db_id ?? 0 });
}

export function removeFromHistories(services: Store, database: string, id: number): void {
  const entries = historyRecords(services);
  for (const { db_id } of entries.all(database, { activity: String(id) })) entries.remove(database, db_id);
}

function writeEntries(services: Store, database: string, item: StoredItem): void {
  // Read before the removal below, which would lose the date of a finished entry.
  const [before] = historyRecords(services).all(database, { activity: String(item.db_id) });
  removeFromHistories(services, database, item.db_id);
  const future = isOpen(item);
  // A finished item is dated at its planned time, or earlier if it was marked before.
  const due = new Date(timeOf(item)).toISOString();
  // An item planned for 15:00 and marked at 14:00 is dated 14:00; marked at 18:00, it is dated
  // 15:00. Later edits keep that date, since the earlier entry is no longer a future one. The
  // instants are compared as text, which relies on both having the same ISO form.
  const happened = before && !before.future ? before.at : due < item.updated_at ? due : item.updated_at;
  const told = {
    by: item.created_by,
    at: future ? item.created_at : happened,
    ...(future ? { future } : { changed_at: item.updated_at }),
  };
  const contact = item.contact_id ? contactRecords(services).get(database, item.contact_id) : undefined;

  const of = recordsOf(item, contact);
  const links = linkOf(services, database, item);
  if (of.length)
    tellHistory(services, database, {
      of,
      type: item.kind,
      details: { ...detailsOf(services, database, item) },
      ...(links && { links }),
      ...told,
    });
  // Each property of a visit is told of it in an entry of another type, which links to the contact
  // instead of the deal or lease.
  if (item.kind !== 'visit' || !item.properties.length) return;
  tellHistory(services, database, {
    of: item.properties.map(({ id }) => ['property', id]),
    type: 'property_visit',
    details: { calendar_id: String(item.db_id), initial_date: item.initial_date, ...termOf(item) },
    ...(contact && { links: linkTo(contact) }),
    ...(item.status === 'canceled' && { status: item.status }),
    ...told,
  });
}

/** The records whose histories show the item. The properties of a visit get a separate entry. */
function recordsOf(
  { kind, properties, links, guests }: StoredItem,
  contact: StoredContact | undefined,
): HistoryEntry['of'] {
  return [
    ...(contact ? [[contact.type, contact.db_id] as [HistoryParent, number]] : []),
    ...guests.map(({ type, contact_id }): [HistoryParent, string] => [type.toLowerCase() as HistoryParent, contact_id]),
    ...links.map(({ type, link_id }): [HistoryParent, string] => [PARENTS[type], link_id]),
    ...(kind === 'visit' ? [] : properties.map(({ id }): [HistoryParent, number] => ['property', id])),
  ];
}

function termOf(item: StoredItem): Pick<ActivityDetails, 'ends' | 'days'> {
  if (!item.all_day) return { ends: item.final_date };
  // All-day items are described by their first and last day, taken in UTC, instead of by an
  // instant at which they end.
  const { first, last } = spanOf(item, 'UTC');
  return { days: [first, last] };
}

export function detailsOf(services: Store, database: string, item: StoredItem): Omit<ActivityDetails, 'date_status'> {
  const { kind, title, description, location, properties } = item;
  // Properties whose record is gone are left out. A typed location takes precedence over the first
  // remaining home, and visits list their homes instead of an address.
  const homes = properties.flatMap(({ id }) => propertyRecords(services).get(database, id) ?? []);
  const address = location ? [location.name, location.address] : homes[0] && [homes[0].code, homes[0].address];
  return {
    calendar_id: String(item.db_id),
    initial_date: item.initial_date,
    ...termOf(item),
    responsible: item.user,
    created_by: item.created_by,
    title,
    description: plainText(description),
    done: item.done,
    ...(item.status === 'canceled' && { status: item.status }),
    ...(isMeeting(kind) && kind !== 'visit' && address && { address }),
    ...(kind === 'visit' && {
      properties: homes.map((home) => ({ db_id: String(home.db_id), code: home.code, thumbnail: '' })),
    }),
  };
}

/** The deal, lease or contract of the item; the first of them if it has several. */
export function linkOf(
  services: Store,
  database: string,
  { links }: Pick<StoredItem, 'links'>,
): HistoryLink | undefined {
  // `toSorted` leaves the item's own list as it is. With a contract and a deal, the deal is
  // chosen.
  const link = links.toSorted((a, b) => Object.keys(PARENTS).indexOf(a.type) - Object.keys(PARENTS).indexOf(b.type))[0];
  return link && { ...link, ...codeOf(services, database, link) };
}

/** The code by which clients open a lease or contract. Deals have none. */
export function codeOf(
  services: Store,
  database: string,
  { type, link_id }: Pick<CalendarLink, 'type' | 'link_id'>,
): { link_code?: string } {
  const names = type === 'Lease' ? namesLease : type === 'Contract' ? namesContract : undefined;
  const code = names?.get(services)?.(database, link_id)?.code;
  // An empty object lets `linkOf` spread the result without adding a `link_code`.
  return code ? { link_code: code } : {};
}

const SIGNS: Record<string, string> = { nbsp: ' ', amp: '&', lt: '<', gt: '>', quot: '"', '#39': "'" };

/** The text of a description without its markup. */
function plainText(markup: string): string {
  // Line ends must be made before the other tags are removed. Entities are decoded last and in a
  // single pass, so "&lt;b&gt;" ends as the visible text "<b>" instead of being stripped as a tag.
  return markup
    .replace(/<br\b[^>]*>|<\/(?:p|div|li|h\d)>/gi, '\n')
    .replace(/<\/?[a-z][^>]*>/gi, '')
    .replace(/&(nbsp|amp|lt|gt|quot|#39);/g, (_, sign: string) => SIGNS[sign]!)
    .trim();
}
