/*
 * Connects leases to other areas by setting functions that those areas call, so that they can ask
 * about leases or pass on changes. Deletion guards block homes and contacts that leases still
 * need. Further hooks supply rents, titles and stays, and keep payees up to date when owners or
 * accounts change. The last registration tells the timeline how to show and restore earlier states
 * of a lease.
 */
import { vacationStays } from '#local/calendar/calendar-lists';
import { accountsSaved } from '#local/contacts/contact-hooks';
import { registerOwnerChanges, rentsOfHomes } from '#local/properties/property-hooks';
import type { Services } from '#local/services';
import { registerDeletionGuard } from '#local/store/deletion-guards';
import { keptItems } from '#local/timeline/entered-since';
import { registerRevisedRecords } from '#local/timeline/revisions';
import { namesLease } from '#local/timeline/timeline-parents';
import { nameOfLease } from './lease-names.ts';
import { leaseRecords, type StoredLease } from './lease-records.ts';
import { withPresentRent } from './billing/readjustment.ts';
import { restoreLease } from './lease-restoring.ts';
import { followAccounts, updatePayees } from './payees.ts';
import { LeaseView } from './lease-view.ts';

/** Sets hooks of other areas that need data of leases. */
export function registerHookHandlers(services: Services): void {
  const leases = leaseRecords(services);

  // Any lease blocks the deletion of its home, even one that is over.
  registerDeletionGuard(services, 'property', (database, id) =>
    leases.count(database, { property: id }) ? 'propertyHasLease' : undefined,
  );
  registerOwnerChanges(services, (...changed) => updatePayees(services, ...changed));
  accountsSaved.set(services, (...saved) => followAccounts(services, ...saved));
  registerDeletionGuard(services, 'contact', (database, id) => {
    const contact = { has: String(id) };
    // A lease that is over keeps only its tenants; a running one also needs its guarantors and payees.
    const needs = [{ tenants: contact }, { sponsors: contact, over: false }, { payees: contact, over: false }];
    return needs.some((where) => leases.count(database, where)) ? 'contactHasLease' : undefined;
  });
  // Homes without an active lease are missing from the map. Vacation stays are left out, since
  // their value isn't a monthly rent.
  rentsOfHomes.set(services, (database, homes) => {
    const running = leases.all(database, { property: homes, status: 'active', stay: false });
    return new Map(running.map((lease) => [lease.property_id ?? 0, withPresentRent(lease).value]));
  });
  // Gives undefined if there is no lease with this id.
  namesLease.set(services, (database, id) => {
    const lease = leases.get(database, id);
    return lease && { code: lease.code, title: `Locação ${lease.code}` };
  });
  // Finds stays that overlap the period: they start by its last day and end on its first day or
  // later. For 10 to 20 May, a stay from 8 to 12 May is included. Times are cut off, so whole days
  // are compared.
  vacationStays.set(services, (database, from, to, status) =>
    leases
      .all(database, {
        stay: true,
        start: { to: to.slice(0, 10) },
        end: { from: from.slice(0, 10) },
        ...(status && { status }),
      })
      .map((lease) => ({
        title: nameOfLease(services, database, lease),
        initial_date: lease.start_at,
        final_date: lease.end_at,
        all_day: false,
        code: lease.code,
        status: lease.status,
      })),
  );
  registerRevisedRecords<StoredLease>(services, 'lease', {
    title: (lease) => lease.code,
    columns: ({ code, status, value, next_invoice_due_date }) => ({
      code,
      status: `lease_status_${status}`,
      value,
      lease_next_invoice_due_date: next_invoice_due_date,
    }),
    show: (call, lease) => new LeaseView(services, call).whole(lease),
    restore: (call, state) => {
      // Must be read before restoreLease runs, because keptItems compares the lease as it was with
      // the wanted state and the result.
      const before = leases.get(call.database, state.db_id);
      const restored = restoreLease(services, call, state);
      const remarks = keptItems(before, state, restored);
      return { type: 'lease', details: { code: restored.code, ...(remarks.length && { remarks }) } };
    },
  });
}
