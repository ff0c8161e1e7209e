/*
 * Registers the callbacks through which other areas learn about leases: reasons to keep a property
 * or contact, titles for the timeline, stays for the calendar, and the handling of revisions. Most
 * of them only read the lease records. Restoring a revision writes: it combines the old state with
 * what has been billed and insured since, stores and readjusts the lease, and then lets property,
 * calendar and accounts follow.
 */
import { vacationStays } from '#local/calendar/calendar-lists';
import { contactRecords } from '#local/contacts/contact-records';
import { propertyRecords } from '#local/properties/property-records';
import { financialToday } from '#local/financial/cash-book';
import { keepsContacts } from '#local/contacts/told-of-contacts';
import { keepsProperties } from '#local/properties/told-of-properties';
import type { Services } from '#local/services';
import { keepRevision, revises } from '#local/timeline/revisions';
import { namesLease } from '#local/timeline/timeline-parents';
import { countInProgress, keepAccounts, letCalendarFollow, letPropertyFollow, tellLease } from './lease-effects.ts';
import { leaseRecords, type StoredLease } from './lease-records.ts';
import { requireSound } from './lease-refusals.ts';
import { LeaseView } from './lease-view.ts';
import { periodAfter } from './billing/invoice-periods.ts';
import { itemsAfter } from './billing/invoice-writing.ts';
import { nextPeriodOf, payerOf, periodTermsOf } from './billing/next-invoice.ts';
import { readjustLease } from './billing/readjustment.ts';

/** What was billed stays billed, and what was insured insured, whatever the lease looked like before. */
function settled(now: StoredLease, then: StoredLease): Partial<StoredLease> {
  // Entries with an `insurance_id` are hired policies and are taken as they are now, so one
  // canceled since stays canceled. Entries without an id come from the restored state.
  const insurances = [
    ...now.insurances.filter((insurance) => insurance.insurance_id),
    ...then.insurances.filter((insurance) => !insurance.insurance_id),
  ];
  // Of what is owed at the end, some may have been billed since.
  const termination = now.status === 'canceled' && then.status === 'canceled' ? now.termination : then.termination;
  return { insurances, termination, ...billed(now, then) };
}

/**
 * Keeps the current billing state and brings the items of the restored state forward over the
 * periods that have been invoiced since.
 */
function billed(now: StoredLease, then: StoredLease): Partial<StoredLease> {
  const {
    has_invoice,
    first_rental_installment,
    vacation_rental_receipt_option,
    next_invoice_start_at,
    next_invoice_end_at,
    next_invoice_due_date,
    next_invoice_generate_in,
  } = now;
  // Without an invoice there is nothing to protect, and the restored values stay as they are.
  if (!has_invoice) return {};
  const dates = { next_invoice_start_at, next_invoice_end_at, next_invoice_due_date, next_invoice_generate_in };
  const terms = periodTermsOf(then);
  let { items } = then;
  let period = nextPeriodOf(then, then.updated_at.slice(0, 10));
  // With monthly periods, a restored state that continues on 2026-01-01 and a lease now billed
  // until the end of February, the items pass through January and February, and the loop stops at
  // 2026-03-01. Without a next start it doesn't run. The dates compare correctly as text because
  // the year comes first.
  for (; period.start < (next_invoice_start_at ?? ''); period = periodAfter(terms, period))
    items = itemsAfter(items, period);
  return { has_invoice, first_rental_installment, vacation_rental_receipt_option, items, ...dates };
}

/** What other areas need to know of leases. */
export function tellOthers(services: Services): void {
  const leases = leaseRecords(services);
  const tenantOf = (database: string, lease: StoredLease): string =>
    contactRecords(services).get(database, payerOf(lease) ?? 0)?.name ?? '';
  // A lease without a property gives an empty string, and a missing complement leaves no stray
  // comma.
  const placeOf = (database: string, { property_id }: StoredLease): string => {
    const { address = '', address_complement } =
      (property_id && propertyRecords(services).get(database, property_id)) || {};
    return [address, address_complement].filter(Boolean).join(', ');
  };

  keepsProperties(services, (database, id) =>
    leases.count(database, { property: id }) ? 'property_has_lease_error' : undefined,
  );
  keepsContacts(services, (database, id) =>
    leases.count(database, { tenants: { has: String(id) } }) ? 'Contact is linked to a lease' : undefined,
  );
  namesLease.tell(services, (database, id) => {
    const lease = leases.get(database, id);
    return lease && { code: lease.code, title: `Locação ${lease.code}` };
  });
  // Finds stays that overlap the range, not just those within it: a stay from 5 to 12 March
  // belongs to a range from 10 to 15 March.
  vacationStays.tell(services, (database, from, to, status) =>
    leases
      .all(database, {
        stay: true,
        start: { to: to.slice(0, 10) },
        end: { from: from.slice(0, 10) },
        ...(status && { status }),
      })
      .map((lease) => ({
        title: `${tenantOf(database, lease)}, ${placeOf(database, lease)}`,
        initial_date: lease.start_at,
        final_date: lease.end_at,
        all_day: false,
        code: lease.code,
      })),
  );
  revises<StoredLease>(services, 'lease', {
    title: (lease) => lease.code,
    columns: ({ code, status, value, next_invoice_due_date }) => ({
      code,
      status: `lease_status_${status}`,
      value,
      lease_next_invoice_due_date: next_invoice_due_date,
    }),
    show: (call, lease) => new LeaseView(services, call).whole(lease),
    restore: ({ database, user }, state) => {
      // `before` is undefined if the lease is no longer stored. The old state then returns without
      // the settled parts.
      const before = leases.get(database, state.db_id);
      // This check must come before `putBack`, so that a refused state is not written.
      requireSound(services, database, state, before);
      const restored = leases.putBack(database, {
        ...state,
        ...(before && settled(before, state)),
        updated_at: new Date().toISOString(),
      });
      // The later steps use this result instead of `restored`, so that they see the lease after
      // its readjustment.
      const after = readjustLease(services, database, restored, financialToday(), before?.last_annual_readjustment_at);
      // The restored lease may belong to another property, so both are updated; the set avoids
      // updating the same one twice.
      for (const id of new Set([before?.property_id ?? null, after.property_id]))
        letPropertyFollow(services, database, id);
      letCalendarFollow(services, database, after, before);
      keepAccounts(services, database, after, before);
      countInProgress(services, database);
      // The restore is kept as a revision of its own, with the lease before and after it.
      keepRevision(services, database, { kind: 'lease', id: after.db_id, before, after, by: user.uid });
      tellLease(services, database, after, 'revision_restored', user.uid);
      return { type: 'lease', details: { code: after.code } };
    },
  });
}
