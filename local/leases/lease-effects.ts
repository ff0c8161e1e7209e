/*
 * Carries a lease change over to records outside the lease: menu counts, landlord accounts, the
 * marks on payees' accounts, payouts and the history. Each function works on its own and keeps no
 * state between calls; results go to the stores behind `services` or to hooks. Counts and marks
 * are worked out from the stored leases, so a change must be saved before they are brought up to
 * date.
 */
import { differ } from '#core/utils/differ';
import type { UserProfile } from '#core/user/user-profile';
import { contactRecords } from '#local/contacts/contact-records';
import { landlordAccountOf } from '#local/financial/landlords/landlord-book';
import { allows, levelOn } from '#local/rest/rights';
import type { Services } from '#local/services';
import { type HistoryEntry, tellHistory } from '#local/timeline/history';
import { accountIn, rulesIn } from '#local/users/user-records';
import { movesPayouts, redirectsPayouts } from './lease-hooks.ts';
import { leaseRecords, type StoredLease } from './lease-records.ts';
import { ownersOf, payerOf } from './billing/next-invoice.ts';

/** Updates the number of incomplete leases in the menu of users who may read leases. */
export function countInProgress(services: Services, database: string): void {
  const { documents, values } = services;
  const count = leaseRecords(services).count(database, { status: 'in_progress' });
  // Profiles without an active account in this database are skipped, so a value stored for them
  // earlier stays as it was.
  for (const { id: uid, data } of documents.find<UserProfile>('usersProfile')) {
    if (!accountIn(data, database)?.active) continue;
    const reads = allows(levelOn(rulesIn(services, data, database), 'lease_management'), 'read');
    // A count of zero is stored as null, just like a missing right to read.
    values.set(`leases_in_progress/${uid}/${database}`, reads && count ? count : null);
  }
}

/**
 * Creates missing accounts for the landlords, and marks the payees' accounts that running leases use, so that bank
 * accounts can't be removed. Planned payouts follow changed payees and terms.
 */
export function keepAccounts(services: Services, database: string, lease: StoredLease, before?: StoredLease): void {
  if (lease.status === 'active')
    for (const owner of ownersOf(services, database, lease)) landlordAccountOf(services, database, owner.id);
  const isManual = ({ onlending }: StoredLease): boolean => onlending.onlending_type === 'manual';
  // A new lease has no `before`, so neither payout hook is called for it. A switch to or from
  // manual also changes `onlending`, so both hooks can run, this one first.
  if (before && (differ(lease.beneficiaries, before.beneficiaries) || isManual(lease) !== isManual(before)))
    redirectsPayouts.get(services)?.(database, lease);
  if (before && differ(lease.onlending, before.onlending)) movesPayouts.get(services)?.(database, lease, before);
  const contacts = contactRecords(services);
  // Payees from before the change are visited too: if payee 7 gives way to 9, 7 may have to lose
  // its mark and 9 may need one.
  for (const id of new Set([...(before?.beneficiaries ?? []), ...lease.beneficiaries].map((payee) => payee.id))) {
    const contact = contacts.get(database, id);
    if (!contact) continue;
    // Looks at every lease of this payee that isn't over, so an account dropped from one lease
    // stays marked while another still uses it.
    const used = new Set(
      leaseRecords(services)
        .all(database, { payees: { has: String(id) }, over: false })
        .flatMap((one) => one.beneficiaries.filter((payee) => payee.id === id))
        .flatMap((payee) => [payee.bank_account, payee.split_pix?.pix_key]),
    );
    // The default key '' keeps an account without a key from matching the undefined that a payee
    // without split Pix adds to `used`.
    const marked = <T extends { linked_to_lease?: boolean }>(account: T, key = ''): T =>
      used.has(key) === !!account.linked_to_lease ? account : { ...account, linked_to_lease: used.has(key) };
    const bank_data = contact.bank_data.map((account) => marked(account, account.id));
    const pix = contact.pix.map((key) => marked(key, key.pix_key));
    if (differ([bank_data, pix], [contact.bank_data, contact.pix])) contacts.update(database, id, { bank_data, pix });
  }
}

type StatusTold = 'active' | 'ended' | 'canceled' | 'suspended' | 'reactivated' | 'deleted';

/** Adds a change of status to the history of the lease, its property and its tenants. */
export function tellStatus(
  services: Services,
  database: string,
  lease: StoredLease,
  status: StatusTold,
  by: string,
  at?: string,
): void {
  const payer = payerOf(lease);
  const tenant = payer ? contactRecords(services).get(database, payer) : undefined;
  // A deleted lease gets no entry of its own; its property and tenants still do.
  const of: HistoryEntry['of'] = status === 'deleted' ? [] : [['lease', lease.db_id]];
  if (lease.property_id) of.push(['property', lease.property_id]);
  // The contact's type is part of the history key, with 'person' used if the contact isn't found.
  for (const { id } of lease.tenants) of.push([contactRecords(services).get(database, id)?.type ?? 'person', id]);
  tellHistory(services, database, {
    of,
    type: 'lease_status',
    details: {
      status,
      lease_code: lease.code,
      initial_date: lease.start_at.slice(0, 10),
      final_date: lease.end_at.slice(0, 10),
    },
    ...(tenant && {
      links: {
        type: tenant.type,
        link_id: String(tenant.db_id),
        link_code: tenant.code,
        title: tenant.name,
        profile_image_url: tenant.profile_image_url,
      },
    }),
    by,
    ...(at && { at }),
  });
}

/** Adds an entry to the history of the lease alone. */
export function tellLease(
  services: Services,
  database: string,
  lease: StoredLease,
  title: string,
  by: string,
  content?: string,
  at?: string,
): void {
  tellHistory(services, database, {
    of: [['lease', lease.db_id]],
    type: 'system',
    details: { title, ...(content && { content }) },
    by,
    ...(at && { at }),
  });
}
