import { addDays, type Day } from '#core/dates/day';
import { sumMoney, toCents } from '#core/money/money';
import { type Invoice, rentItemOf } from '#invoices/invoice';
import { receivedFor } from '#invoices/invoice-amounts';
import { billName } from '#leases/bill-name';
import type { Lease } from '#leases/lease';
import type { RescissionAnswer } from '#leases/lease-answers';
import { isDueAtEnd, isMonthly, type LeaseItem } from '#leases/lease-item';
import { rentFor } from '#leases/rent';

export type Billed = Pick<
  Invoice,
  'status' | 'start_at' | 'end_at' | 'items' | 'original_value' | 'payments' | 'overpaid_value'
>;

/** Invoices whose period reaches beyond the end of the lease. */
export const billedAfter = <T extends Billed>(invoices: readonly T[], end: Day): T[] =>
  invoices.filter(({ status, end_at }) => status !== 'canceled' && status !== 'deleted' && (end_at ?? '') > end);

/** Whether an invoice can be canceled: its whole period is after the end, and nothing was paid. */
export const canBeCanceled = ({ start_at, payments }: Billed, end: Day): boolean =>
  (start_at ?? '') > end && !payments.length;

/** The part of an invoice's amount that is for days after the end, and before the day `next`. */
function partAfter(amount: number, { start_at, end_at }: Billed, end: Day, next?: Day): number {
  if (!amount || !start_at || !end_at) return 0;
  const monthly = (amount * 1_000_000) / rentFor(1_000_000, start_at, end_at);
  const first = [start_at, addDays(end, 1)].sort()[1]!;
  const last = next && next <= end_at ? addDays(next, -1) : end_at;
  return first <= last ? rentFor(monthly, first, last) : 0;
}

/** The part of an invoice's rent that is for days after the end. The lease may have another rent now. */
const rentAfter = (invoice: Billed, end: Day, next?: Day): number =>
  partAfter(rentItemOf(invoice.items)?.value ?? 0, invoice, end, next);

/** What an invoice charges for each of the lease's monthly items for days after the end. */
function itemsAfter(invoice: Billed, items: readonly LeaseItem[], end: Day, next?: Day): number[] {
  const names = items.map((item) => (isMonthly(item) && isDueAtEnd(item) ? billName(item) : ''));
  return names.map((name, i) => {
    const lines = name && names.indexOf(name) === i ? invoice.items.filter((line) => billName(line) === name) : [];
    return partAfter(sumMoney(lines.map((line) => line.value)), invoice, end, next);
  });
}

/** What an invoice charges for days after the end. */
export const chargedAfter = (invoice: Billed, items: readonly LeaseItem[], end: Day): number =>
  sumMoney([rentAfter(invoice, end), ...itemsAfter(invoice, items, end)]);

/** The discount for paying in time. A paid invoice lacks nothing else. */
const discountOf = (invoice: Billed): number =>
  invoice.status === 'paid' ? Math.max(invoice.original_value - receivedFor(invoice), 0) : 0;

/** How much of a part of an invoice is paid. Payments cover the rest of the invoice first. */
function paidOf(invoice: Billed, part: number): number {
  const paid = receivedFor(invoice) + discountOf(invoice);
  return Math.min(Math.max(paid - Math.max(invoice.original_value - part, 0), 0), part);
}

/** The rent that a tenant has paid for days after the end. A discount has lowered the rent of all days. */
const rentPaidAfter = (invoices: readonly Billed[], end: Day): number =>
  sumMoney(
    billedAfter(invoices, end).map((invoice) => {
      const rent = rentAfter(invoice, end);
      if (!rent) return 0;
      const discount = (discountOf(invoice) * rent) / rentItemOf(invoice.items)!.value;
      return toCents(Math.max(paidOf(invoice, rent) - discount, 0));
    }),
  );

/** What a tenant has paid for each monthly item for the days after the end, and before the day `next`. */
export function itemsPaidAfter(
  invoices: readonly Billed[],
  items: readonly LeaseItem[],
  end: Day,
  next: Day,
): number[] {
  const billed = billedAfter(invoices, end).filter(
    ({ start_at, items: lines }) => start_at && start_at < next && (rentItemOf(lines)?.value ?? 0) > 0,
  );
  const starts = [...billed.map(({ start_at }) => start_at!), next].sort();
  const paid = billed.map((invoice) => {
    // If days were returned and charged again, only the later invoice counts for them.
    const until = starts.find((day) => day > invoice.start_at!)!;
    const parts = itemsAfter(invoice, items, end, until);
    const [rent, all] = [rentAfter(invoice, end, until), sumMoney(parts)];
    const share = (paidOf(invoice, rent + all) - paidOf(invoice, rent)) / all || 0;
    return parts.map((part) => toCents(part * share));
  });
  return items.map((_, i) => sumMoney(paid.map((parts) => parts[i]!)));
}

/**
 * The server's calculation assumes that all issued invoices are paid. Limits the refund to what the tenant has paid.
 */
export function withReceipts(
  answer: RescissionAnswer,
  { in_progress }: Pick<Lease, 'in_progress'>,
  invoices: readonly Billed[],
  end: Day,
): RescissionAnswer {
  // A lease that had started before it was registered here may have been paid elsewhere.
  if (answer.rental_value >= 0 || (in_progress && !invoices.length)) return answer;
  const paid = rentPaidAfter(invoices, end);
  return {
    ...answer,
    days: paid ? answer.days : 0,
    rental_value: -paid || 0,
    value: sumMoney([answer.items_value, -paid]),
  };
}
