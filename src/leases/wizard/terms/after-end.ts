import { addDays, type Day } from '#core/dates/day';
import { sumMoney } from '#core/money/money';
import { type Invoice, rentItemOf } from '#invoices/invoice';
import { receivedFor } from '#invoices/invoice-amounts';
import type { Lease } from '../../lease';
import type { RescissionAnswer } from '../../lease-answers';
import { rentFor } from '../../rent';

type Billed = Pick<Invoice, 'status' | 'start_at' | 'end_at' | 'items' | 'original_value' | 'payments'>;

/** Invoices whose period reaches beyond the end of the lease. */
export const billedAfter = <T extends Billed>(invoices: readonly T[], end: Day): T[] =>
  invoices.filter(({ status, end_at }) => status !== 'canceled' && status !== 'deleted' && (end_at ?? '') > end);

/** Whether an invoice can be canceled: its whole period is after the end, and nothing was paid. */
export const canBeCanceled = ({ start_at, payments }: Billed, end: Day): boolean =>
  (start_at ?? '') > end && !payments.length;

/** The part of an invoice's rent that is for days after the end. The lease may have another rent now. */
export function rentAfter({ start_at, end_at, items }: Billed, end: Day): number {
  const rent = rentItemOf(items)?.value;
  if (!rent || !start_at || !end_at) return 0;
  const monthly = (rent * 1_000_000) / rentFor(1_000_000, start_at, end_at);
  return rentFor(monthly, [start_at, addDays(end, 1)].sort()[1]!, end_at);
}

/** The rent that a tenant has paid for days after the end. Payments cover the rest of each invoice first. */
function paidAfter(invoices: readonly Billed[], end: Day): number {
  const parts = billedAfter(invoices, end).map((invoice) => {
    const rent = rentAfter(invoice, end);
    const rest = Math.max(invoice.original_value - rent, 0);
    return Math.min(Math.max(receivedFor(invoice) - rest, 0), rent);
  });
  return sumMoney(parts);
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
  const paid = paidAfter(invoices, end);
  return {
    ...answer,
    days: paid ? answer.days : 0,
    rental_value: -paid || 0,
    value: sumMoney([answer.items_value, -paid]),
  };
}
