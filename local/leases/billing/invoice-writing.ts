import { agencyDay } from '#local/settings/agency-day';
import type { Services } from '#local/services';
import { periodAfterInvoice } from './invoice-periods.ts';
import { firstRentParts, isFirstRent } from './invoice-sums.ts';
import { itemsAfter, itemsOf } from './items-left.ts';
import { leaseRecords, type StoredLease } from '../lease-records.ts';
import { type LeaseInvoice, nextDates, nextInvoiceOf, periodTermsOf } from './next-invoice.ts';
import { readjustLease, readjustLeases } from './readjustment.ts';
import { writesInvoices } from '../lease-hooks.ts';

type Needs = Pick<Services, 'db' | 'documents'>;

/** Updates a lease after its invoice was stored: marks the billed installment and sets the next period. */
export function leaseInvoiced(
  services: Needs,
  database: string,
  lease: StoredLease,
  invoice: LeaseInvoice,
  invoice_id: string,
): StoredLease {
  const records = leaseRecords(services);
  const take = <T extends { invoice_id: string | null }>(parts: readonly T[]): T[] => {
    const place = parts.findIndex((part) => !part.invoice_id);
    return parts.map((part, i) => (i === place ? { ...part, invoice_id } : part));
  };
  const first = isFirstRent(lease);
  const first_rental_installment = invoice.rent_free
    ? firstRentParts({ ...lease, first })
    : take(lease.first_rental_installment);
  const { vacation_rental_receipt_option: option } = lease;
  if (lease.lease_type === 'vacation_rental')
    return records.update(database, lease.db_id, {
      has_invoice: true,
      vacation_rental_receipt_option: { ...option, installments: take(option.installments) },
    })!;
  const next = periodAfterInvoice(periodTermsOf(lease), invoice);
  return records.update(database, lease.db_id, {
    has_invoice: true,
    first_rental_installment,
    items: [...itemsAfter(itemsOf(lease), invoice, periodTermsOf(lease)), ...invoice.carried],
    ...nextDates(lease, next),
  })!;
}

/** Creates the next invoice of a lease. For vacation rentals, creates all remaining ones. */
export function writeNextInvoice(services: Needs, database: string, lease: StoredLease, by: string): StoredLease {
  const write = writesInvoices.get(services);
  if (!write) return lease;
  const several = lease.lease_type === 'vacation_rental';
  // A lease that was stored as ended may still get the invoice for its first rent.
  const status = lease.status === 'ended' && !lease.has_invoice ? 'active' : lease.status;
  const next = (one: StoredLease): LeaseInvoice | undefined => nextInvoiceOf(services, database, { ...one, status });
  let moved = lease;
  for (let invoice = next(moved); invoice; invoice = several ? next(moved) : undefined)
    moved = leaseInvoiced(services, database, moved, invoice, write(database, invoice, by));
  return moved;
}

/** Readjusts rents and creates all invoices that are due to be created. Call it before listing invoices. */
export function writeDueInvoices(services: Services, database: string, today = agencyDay()): void {
  if (!writesInvoices.get(services)) return;
  readjustLeases(services, database, today);
  services.db.forEach(leaseRecords(services).all(database, { invoice_in: { from: '1', to: today } }), (due) => {
    let lease: StoredLease = due;
    while (lease.next_invoice_generate_in && lease.next_invoice_generate_in <= today) {
      const moved = writeNextInvoice(services, database, lease, '');
      if (moved.next_invoice_generate_in === lease.next_invoice_generate_in) break;
      lease = readjustLease(services, database, moved, today);
    }
  });
}
