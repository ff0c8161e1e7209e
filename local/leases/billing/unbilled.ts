import { addDays, addMonths, type Day, firstOfMonth } from '#core/dates/day';
import type { InvoiceItem } from '#invoices/invoice';
import type { FirstRentInstallment } from '#leases/lease';
import type { LeaseItem } from '#leases/lease-item';
import type { StoredLease } from '../lease-records.ts';
import { withoutLines } from './coverage.ts';
import { dueDateOf, type InvoicePeriod, isCut, periodAfter } from './invoice-periods.ts';
import { isDebt, isLastMonth } from './items-charged.ts';
import { itemsAfter } from './items-left.ts';
import { nextPeriodOf, periodTermsOf } from './next-invoice.ts';
import { rentBetween } from './readjustment.ts';
import type { StandingInvoice } from './standing-invoice.ts';

/** What no invoice of a lease has charged yet: its items, and the rent from the next period on. */
export interface Unbilled {
  items: LeaseItem[];
  next: InvoicePeriod;
}

interface ChargedRent {
  start: Day;
  end: Day;
  /** Negative if the rent was returned. */
  value: number;
}

const rentsOn = (lines: readonly InvoiceItem[]): ChargedRent[] =>
  lines.flatMap(({ covers, value }) =>
    value && covers?.from && covers.until && !covers.item ? { start: covers.from, end: covers.until, value } : [],
  );

/** The rest of the lease's month in which a day is. Its next invoice says on which day its months begin. */
export function restOfMonth(lease: StoredLease, start: Day): InvoicePeriod {
  const next = nextPeriodOf(lease);
  const first = isCut(periodTermsOf(lease), next) ? firstOfMonth(start) : addDays(next.end, 1);
  let months = 0;
  while (addMonths(first, months) > start) months--;
  while (addMonths(first, months) <= start) months++;
  const end = addDays(addMonths(first, months), -1);
  return { start, end, due: dueDateOf(lease, start, end) };
}

/** The next period of a lease that may end on any day: the whole month, also if the agreed end is within it. */
export function nextWholePeriod(lease: StoredLease): InvoicePeriod {
  const next = nextPeriodOf(lease);
  return isCut(periodTermsOf(lease), next) ? { ...restOfMonth(lease, next.start), due: next.due } : next;
}

/** What is unbilled if the lease's invoices lose these lines. `next` is the next period before that. */
export function unbilledWithout(
  lease: StoredLease,
  lines: readonly InvoiceItem[],
  next = nextPeriodOf(lease),
): Unbilled {
  const starts = rentsOn(lines).flatMap(({ start, value }) => (value > 0 ? start : []));
  const [first] = starts.sort();
  return {
    items: withoutLines(lease.items, lines),
    next: first && first < next.start ? restOfMonth(lease, first) : next,
  };
}

/** The parts of the fee on the first rent. Those on these canceled invoices are open again. */
export const feePartsWithout = (
  { first_rental_installment }: Pick<StoredLease, 'first_rental_installment'>,
  canceled: readonly number[],
): FirstRentInstallment[] =>
  first_rental_installment.map((part) =>
    canceled.some((id) => String(id) === part.invoice_id) ? { ...part, invoice_id: null } : part,
  );

/** What is unbilled after a last invoice: the monthly items, and the rest of the month in which the lease ends. */
export function unbilledAfterEnd(lease: StoredLease, { items: all, next: first }: Unbilled, last: Day): Unbilled {
  const terms = { ...periodTermsOf(lease), end_at: null };
  let [items, next] = [all.filter((item) => !isDebt(item)), first];
  for (; next.end <= last; next = periodAfter(terms, next)) items = itemsAfter(items, next);
  items = items.filter((item) => !isLastMonth(item, next.start, last));
  return { items, next: next.start > last ? next : restOfMonth(lease, addDays(last, 1)) };
}

/** Refunds for days that the tenant stays after all. Those that were paid stand, and the days are billed again. */
export function refundsToCancel(lease: StoredLease, all: readonly StandingInvoice[], last: Day): StandingInvoice[] {
  let [refunds, start]: [StandingInvoice[], Day] = [[], lease.next_invoice_start_at ?? ''];
  for (const invoice of all.toReversed()) {
    const rents = rentsOn(invoice.items).toSorted((one, other) => one.start.localeCompare(other.start));
    const [first] = rents;
    // With debts, the tenant may owe more than goes back.
    const isOpen = invoice.isOpenRefund || (invoice.isOpen && !invoice.hasPayments);
    if (!isOpen || !first || first.value > 0 || first.start !== start || start > last) continue;
    const others = all.filter((one) => one !== invoice && !refunds.includes(one));
    const next = firstUnbilled(lease, others, start);
    // Otherwise an open invoice for some of these days was lowered, and all of them have to be billed again.
    if (next > rents.at(-1)!.end) [refunds, start] = [[...refunds, invoice], next];
  }
  return refunds;
}

/** The next period to bill if refunds are canceled, and only these invoices are left. */
export const nextWithoutRefunds = (lease: StoredLease, invoices: readonly StandingInvoice[]): InvoicePeriod =>
  restOfMonth(lease, firstUnbilled(lease, invoices, lease.next_invoice_start_at!));

/** The first day from `start` on for which these invoices, oldest first, don't charge the whole rent. */
function firstUnbilled(lease: StoredLease, invoices: readonly StandingInvoice[], start: Day): Day {
  // An invoice may return days and charge them again.
  const rents = invoices
    .flatMap(({ items }) => rentsOn(items).toSorted((one, other) => one.value - other.value))
    .map((rent) => ({ ...rent, share: rent.value / rentBetween(lease, rent.start, rent.end, rent.start) }));
  const shareOn = (day: Day): number =>
    rents
      .filter((rent) => rent.start <= day && day <= rent.end)
      .reduce((charged, { share }) => (share > 0 ? charged + share : 0), 0);
  let day = start;
  // One of several installments may have been canceled. Corrected rents differ less.
  while (shareOn(day) > 0.9) day = addDays(day, 1);
  return day;
}
