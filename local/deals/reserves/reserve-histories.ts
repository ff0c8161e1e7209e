/*
 * Keeps the timeline entries of reserves in step with the reserves themselves. One entry is shared
 * by the histories of the property, the deal and the contact, and it carries the reserve's key in
 * its details. Later updates and removals find it by that key among the entries of the property.
 */
import { contactRecords } from '#local/contacts/contact-records';
import type { Services } from '#local/services';
import { historyRecords, linkTo, type StoredEntry, tellHistory } from '#local/timeline/history';
import type { StoredReserve } from './reserve-records.ts';

const detailsOf = ({ db_id, start, end, status }: StoredReserve): Record<string, unknown> => ({
  reserve_id: db_id,
  initial_date: start,
  final_date: end,
  canceled: status === 'canceled',
  date_status: status,
});

/** Adds the reserve to the histories of its property, contact and deal. */
export function tellOfReserve(
  services: Services,
  database: string,
  reserve: StoredReserve,
  by: string,
  at = reserve.created_at,
): void {
  // Without a contact, or if its record is gone, the entry is still written, but without a contact
  // place and links.
  const contact = reserve.contact_id ? contactRecords(services).get(database, reserve.contact_id) : undefined;
  tellHistory(services, database, {
    of: [
      ['property', reserve.property_id],
      ...(reserve.deal_id ? [['deal', reserve.deal_id] as ['deal', number]] : []),
      ...(contact ? [[contact.type, contact.db_id] as [typeof contact.type, number]] : []),
    ],
    type: 'property_reserve',
    details: detailsOf(reserve),
    ...(contact && { links: linkTo(contact) }),
    by,
    at,
  });
}

/**
 * The search starts from the property, so pass the reserve as it was when the entry was written:
 * after a move, the new property would find nothing.
 */
function entriesOf(services: Services, database: string, { db_id, property_id }: StoredReserve): StoredEntry[] {
  return historyRecords(services)
    .all(database, { type: 'property_reserve', of: { has: `property:${property_id}` } })
    .filter((entry) => entry.details['reserve_id'] === db_id);
}

/** Updates the history entries of a changed reserve, and moves them if it has another property, contact or deal. */
export function letHistoriesFollow(
  services: Services,
  database: string,
  before: StoredReserve,
  after: StoredReserve,
): void {
  const moved = (['property_id', 'contact_id', 'deal_id'] as const).some((field) => before[field] !== after[field]);
  for (const { db_id, by, at } of entriesOf(services, database, before)) {
    if (!moved) historyRecords(services).update(database, db_id, { details: detailsOf(after) });
    else {
      // Places and links are set when an entry is told, so a moved reserve gets a new entry. It
      // keeps the author and time of the old one, with the reserve's user as author if none was
      // stored.
      historyRecords(services).remove(database, db_id);
      tellOfReserve(services, database, after, by ?? after.user, at);
    }
  }
}

/**
 * Needs only the key and property of the reserve passed in, and doesn't read the stored reserve.
 */
export function forgetReserve(services: Services, database: string, reserve: StoredReserve): void {
  for (const { db_id } of entriesOf(services, database, reserve)) historyRecords(services).remove(database, db_id);
}
