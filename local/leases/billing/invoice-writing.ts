import { addDays, type Day } from '#core/dates/day';
import { sumMoney } from '#core/money/money';
import { agencyDay } from '#local/settings/agency-day';
import type { Services } from '#local/services';
import { agencyLanguage } from '#local/settings/parameters';
import { lastBilledDay } from '#leases/last-day';
import { isDebt, isMonthly, restOf } from '#leases/lease-item';
import { lastInvoicesOf } from './after-end.ts';
import { dueDateOf, periodAfterInvoice } from './invoice-periods.ts';
import { firstRentParts, isFirstRent } from './invoice-sums.ts';
import { itemsAfter, itemsOf } from './items-left.ts';
import { chargesBetween } from './last-invoices.ts';
import { leaseRecords, type StoredLease } from '../lease-records.ts';
import {
  billTermsOf,
  installmentsOf,
  type LeaseInvoice,
  nextDates,
  nextInvoiceOf,
  nextPeriodOf,
  periodTermsOf,
} from './next-invoice.ts';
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
  items = itemsAfter(itemsOf(lease), invoice, periodTermsOf(lease)),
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
  const { termination, vacation_rental_receipt_option: option } = lease;
  if (lease.status === 'canceled')
    return records.update(database, lease.db_id, {
      has_invoice: true,
      first_rental_installment,
      termination: { ...termination, installments: take(termination.installments) },
    })!;
  if (lease.lease_type === 'vacation_rental')
    return records.update(database, lease.db_id, {
      has_invoice: true,
      vacation_rental_receipt_option: { ...option, installments: take(option.installments) },
    })!;
  const next = periodAfterInvoice(periodTermsOf(lease), invoice);
  return records.update(database, lease.db_id, {
    has_invoice: true,
    first_rental_installment,
    items: [...items, ...invoice.carried],
    ...nextDates(lease, next),
  })!;
}

/**
 * Creates the next invoice of a lease. For vacation rentals and canceled leases, creates all remaining ones. `fresh` names
 * the items that the user has just added.
 */
export function writeNextInvoice(
  services: Needs,
  database: string,
  lease: StoredLease,
  by: string,
  fresh: readonly string[] = [],
): StoredLease {
  const write = writesInvoices.get(services);
  if (!write) return lease;
  const several = installmentsOf(lease).length > 0;
  const added = addedAtEnd(services, database, lease, fresh);
  const billed = added ? lease.termination.installments.filter((part) => part.invoice_id).length : 0;
  const next = (one: StoredLease): LeaseInvoice | undefined =>
    nextInvoiceOf(
      services,
      database,
      {
        ...one,
        ...added,
        // Each installment charges its part of the same items.
        has_invoice: lease.has_invoice,
        termination: { ...one.termination, installments: one.termination.installments.slice(billed) },
        // A lease that was stored as ended may still get the invoice for its first rent.
        ...(one.status === 'ended' && !one.has_invoice && { status: 'active' }),
      },
      fresh,
    );
  let moved = lease;
  for (let invoice = next(moved); invoice; invoice = several ? next(moved) : undefined)
    moved = leaseInvoiced(services, database, moved, invoice, write(database, invoice, by));
  return moved;
}

/**
 * What another last invoice bills if the tenant stays longer than announced: the added days, with their part of the
 * monthly items, and new items. The earlier ones have charged all else.
 */
function addedAtEnd(
  services: Needs,
  database: string,
  lease: StoredLease,
  fresh: readonly string[],
): Partial<StoredLease> | undefined {
  if (lease.status !== 'canceled' || !lease.termination.installments.some((part) => part.invoice_id)) return undefined;
  const billedTo = lastInvoicesOf(services, database, lease)
    .map(({ end_at }) => end_at ?? '')
    .sort()
    .at(-1);
  const items = lease.items.filter((item) => isMonthly(item) || fresh.includes(item.description));
  return { items, ...(billedTo && { next_invoice_start_at: addDays(billedTo, 1) }) };
}

/**
 * Creates the invoices for what nothing has billed yet when a lease ends: the time until its last day, and the rest of
 * all debts in parts.
 */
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
  const language = agencyLanguage(services, database);
  let moved = { ...lease, items: itemsOf(lease) };
  for (;;) {
    const { items } = moved;
    const ending: StoredLease = { ...moved, status: 'active', indeterminate: false, end_at };
    const period = nextPeriodOf(ending);
    const isLast = period.end >= end_at;
    const last = { ...period, end: end_at };
    const bills = billTermsOf(services, database, moved);
    const charged = isLast ? items.flatMap((item) => chargesBetween(item, last, language, bills)) : items;
    const invoice = nextInvoiceOf(services, database, { ...ending, items: charged.filter((item) => item.value) });
    if (!invoice) return writeDebts(services, database, moved, by, end_at);
    const left = isLast ? items.filter(isMonthly) : items;
    const after = itemsAfter(left, invoice, periodTermsOf(ending));
    moved = leaseInvoiced(services, database, ending, invoice, write(database, invoice, by), after);
  }
}

/**
 * Creates an invoice for the rest of all debts of a lease whose rent is billed up to its last day. If credits are higher,
 * the tenant gets the difference back.
 */
function writeDebts(services: Needs, database: string, lease: StoredLease, by: string, end: Day): StoredLease {
  const debts = lease.items.filter(isDebt);
  // Credits may cover all debts. The landlords still get theirs.
  if (!debts.some(restOf)) return lease;
  const value = sumMoney(debts.map(restOf));
  const due_date = dueDateOf({ ...lease, billing_mode: 'normal' }, end, agencyDay());
  const installments = [{ value, due_date, description: `Itens da locação ${lease.code}`, invoice_id: null }];
  const invoice = nextInvoiceOf(services, database, {
    ...lease,
    status: 'canceled',
    items: debts,
    termination: { ...lease.termination, move_out_date: end, installments },
  })!;
  writesInvoices.get(services)!(database, invoice, by);
  return leaseRecords(services).update(database, lease.db_id, {
    items: lease.items.filter((item) => !debts.includes(item)),
  })!;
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
