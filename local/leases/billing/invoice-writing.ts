import { addDays } from '#core/dates/day';
import { agencyDay } from '#local/settings/agency-day';
import type { Services } from '#local/services';
import { lastBilledDay } from '#leases/last-day';
import type { LeaseItem } from '#leases/lease-item';
import { lastInvoicesOf } from './after-end.ts';
import { billAfter, billIn, type InvoicePeriod, periodAfter } from './invoice-periods.ts';
import { leaseRecords, type StoredLease } from '../lease-records.ts';
import { installmentsOf, type LeaseInvoice, nextDates, nextInvoiceOf, periodTermsOf } from './next-invoice.ts';
import { readjustLease, readjustLeases } from './readjustment.ts';
import { writesInvoices } from '../lease-hooks.ts';

type Needs = Pick<Services, 'db' | 'documents'>;

/** The items that remain after an invoice. A repeated bill gets a new due date, and loses its bar code. */
export function itemsAfter(items: readonly LeaseItem[], period: InvoicePeriod): LeaseItem[] {
  return items.flatMap((item) => {
    const waits = (item.start_date ?? '') > period.due;
    if (waits) return item;
    if (!item.recurrent || item.repeat_index >= item.repeat_total) return [];
    const next = { repeat_index: item.repeat_index + 1, ...billAfter(billIn(item, period)) };
    return { ...item, ...next, bar_code: '', autopay_on_due_date: false };
  });
}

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
  const { termination, vacation_rental_receipt_option: option } = lease;
  if (lease.status === 'canceled')
    return records.update(database, lease.db_id, {
      has_invoice: true,
      first_rental_installment: take(lease.first_rental_installment),
      termination: { ...termination, installments: take(termination.installments) },
    })!;
  if (lease.lease_type === 'vacation_rental')
    return records.update(database, lease.db_id, {
      has_invoice: true,
      vacation_rental_receipt_option: { ...option, installments: take(option.installments) },
    })!;
  const next = periodAfter(periodTermsOf(lease), invoice);
  return records.update(database, lease.db_id, {
    has_invoice: true,
    first_rental_installment: take(lease.first_rental_installment),
    items: [...itemsAfter(lease.items, invoice), ...invoice.carried],
    ...nextDates(lease, next),
  })!;
}

/** Creates the next invoice of a lease. For vacation rentals and canceled leases, creates all remaining ones. */
export function writeNextInvoice(services: Needs, database: string, lease: StoredLease, by: string): StoredLease {
  const write = writesInvoices.get(services);
  if (!write) return lease;
  const several = installmentsOf(lease).length > 0;
  const added = addedAtEnd(services, database, lease);
  const next = (one: StoredLease): LeaseInvoice | undefined =>
    nextInvoiceOf(services, database, {
      ...one,
      ...added,
      // A lease that was stored as ended may still get the invoice for its first rent.
      ...(one.status === 'ended' && !one.has_invoice && { status: 'active' }),
    });
  let moved = lease;
  for (let invoice = next(moved); invoice; invoice = several ? next(moved) : undefined)
    moved = leaseInvoiced(services, database, moved, invoice, write(database, invoice, by));
  return moved;
}

/**
 * What another last invoice bills if the tenant stays longer than announced: only the added days, and no items. The
 * earlier ones have charged all else.
 */
function addedAtEnd(services: Needs, database: string, lease: StoredLease): Partial<StoredLease> {
  if (lease.status !== 'canceled' || !lease.termination.installments.some((part) => part.invoice_id)) return {};
  const billedTo = lastInvoicesOf(services, database, lease)
    .map(({ end_at }) => end_at ?? '')
    .sort()
    .at(-1);
  return { items: [], ...(billedTo && { next_invoice_start_at: addDays(billedTo, 1) }) };
}

/** Creates the invoices for the time until a lease ended that nothing has billed yet. */
export function writeLastInvoices(
  services: Needs,
  database: string,
  lease: StoredLease,
  by: string,
  today = agencyDay(),
): StoredLease {
  const write = writesInvoices.get(services);
  if (!write) return lease;
  const end_at = lastBilledDay(lease, today);
  const untilEnd = (one: StoredLease): StoredLease => ({ ...one, status: 'active', indeterminate: false, end_at });
  let moved = lease;
  for (;;) {
    const invoice = nextInvoiceOf(services, database, untilEnd(moved));
    if (!invoice) return moved;
    moved = leaseInvoiced(services, database, untilEnd(moved), invoice, write(database, invoice, by));
  }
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
