import type { Lease } from '#leases/lease';
import { chargedAt, chargedFor, isMonthly, type LeaseItem } from '#leases/lease-item';
import { wholeMonths } from '#leases/rent';
import type { BillsToPay } from './home-bills.ts';
import { type InvoicePeriod, isCut, type PeriodTerms } from './invoice-periods.ts';
import { chargesBetween, paidElsewhereFrom, withoutBill } from './last-invoices.ts';

/**
 * The items as an invoice charges them. Monthly items cost only a part in the months in which the tenant moves in or out.
 * But if they are agreed for a number of invoices, the first one costs as much as the others. If a lease that was to end
 * within a month goes on, the rest of that month costs the other part. The month's bill is already paid, so the landlords
 * get back what they bore of it.
 */
export function itemsCharged(
  items: readonly LeaseItem[],
  terms: PeriodTerms & Pick<Lease, 'has_invoice' | 'in_progress'>,
  period: InvoicePeriod,
  language: string,
  toPay?: BillsToPay,
): LeaseItem[] {
  const { start, end, due } = period;
  if (wholeMonths(start, end) !== undefined) return [...items];
  const movesOut = isCut(terms, period);
  const movesIn = !terms.has_invoice || start === terms.start_at;
  const paidFrom = paidElsewhereFrom(terms, period);
  return items.flatMap((item) => {
    if (!isMonthly(item) || (item.start_date ?? '') > due) return item;
    if (movesIn && !movesOut && !item.ongoing) return item;
    if (movesIn || movesOut) return chargesBetween(item, period, language, { paidFrom, toPay });
    if (item.bar_code) return item;
    return chargedAt(withoutBill(item), chargedFor(item, start, end));
  });
}
