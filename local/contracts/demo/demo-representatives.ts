/*
 * Gives firms that are a party to a lease or a contract a representative. It first collects the
 * ids of all parties from the stored records, so leases and contracts must be written before. A
 * firm's first linked contact is preferred, and otherwise a free person is used.
 */
import { contactLinks, contactRecords, linksOf } from '#local/contacts/contact-records';
import { ownersOf } from '#local/leases/billing/next-invoice';
import { leaseRecords } from '#local/leases/lease-records';
import type { Services } from '#local/services';
import { contractRecords } from '../contract-records.ts';

/** Links each firm with a lease or a contract to the person who signs for it. */
export function writeDemoRepresentatives(services: Services, database: string): void {
  // Ids are turned into numbers, because `has` below compares them strictly with `db_id`.
  const parties = new Set(
    [
      ...leaseRecords(services)
        .all(database)
        .flatMap((lease) => [
          ...[...lease.tenants, ...ownersOf(services, database, lease)].map(({ id }) => id),
          ...lease.guarantee.sponsors,
        ]),
      ...contractRecords(services)
        .all(database)
        .flatMap(({ contacts }) => contacts.map(({ id }) => id)),
    ].map(Number),
  );
  const contacts = contactRecords(services);
  // Chosen once before the loop; `pop` then removes each person who is used, so none of them is
  // handed to two firms.
  const free = contacts
    .all(database, { type: 'person', active: true }, ['age'])
    .filter(({ db_id, values }) => values['cpf'] && !parties.has(db_id) && !linksOf(services, database, db_id).length);
  for (const { db_id: from } of contacts.all(database, { type: 'organization' })) {
    if (!parties.has(from)) continue;
    // A partner represents the firm, too.
    const to = linksOf(services, database, from)[0]?.to ?? free.pop()?.db_id;
    // When the free persons have run out, the firm stays without a representative.
    if (to) contactLinks(services).insert(database, { from, to, associate_type: 'representative' });
  }
}
