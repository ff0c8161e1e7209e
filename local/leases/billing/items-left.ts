import { addDays, addMonths, type Day, monthsBegun } from '#core/dates/day';
import { isMonthly, type LeaseItem } from '#leases/lease-item';
import { isLastMonth } from './items-charged.ts';
import { wholeMonths } from './rent.ts';
import type { StoredLease } from '../lease-records.ts';
import { billAfter, billIn, type InvoicePeriod, isCut, type PeriodTerms } from './invoice-periods.ts';

/**
 * The items that remain after an invoice. A repeated bill gets a new due date, and loses its bar code. With the `terms` of the
 * lease: if its last day has cut the month, the rest of the monthly items is charged in case the lease goes on.
 */
export function itemsAfter(items: readonly LeaseItem[], period: InvoicePeriod, terms?: PeriodTerms): LeaseItem[] {
  const cut = terms && isCut(terms, period);
  const waited = terms?.start_at === period.start && wholeMonths(period.start, period.end) === undefined;
  return items.flatMap((item) => {
    if ((item.start_date ?? '') > period.due) return item;
    const charged = { bar_code: '', autopay_on_due_date: false };
    if (cut && isMonthly(item) && !isLastMonth(item, period.start, period.end)) return { ...item, ...charged };
    // If the first days of a lease have waited for the following month, their invoice charges two bills.
    const bills = waited && item.ongoing ? monthsBegun(period.start, period.end) : 1;
    const repeat_index = item.repeat_index + bills;
    if (!item.recurrent || (!item.ongoing && repeat_index > item.repeat_total)) return [];
    const parts = { repeat_index, repeat_total: Math.max(item.repeat_total, repeat_index) };
    return { ...item, ...parts, ...billAfter(billIn(item, period)), ...charged };
  });
}

/** Whether the last part of an item is that of the lease's last month. `next` is the start of the next invoice. */
function reachesEnd({ repeat_index, repeat_total }: LeaseItem, next: Day, end: Day): boolean {
  const [after, over] = [addMonths(next, repeat_total - repeat_index + 1), addDays(end, 1)];
  return addMonths(after, 1) > over && after < addMonths(over, 1);
}

/** The description of the item that charges a hired bond to the tenant. */
export const BOND_ITEM = 'Seguro fiança';

/** A bond is hired for a number of months and ends with the lease. Up to twelve parts are a year's debt. */
const withMonths = (item: LeaseItem): LeaseItem =>
  item.description === BOND_ITEM && item.repeat_total > 12
    ? { ...item, monthly: item.monthly ?? true, ongoing: item.ongoing ?? false }
    : item;

/**
 * The items of a lease. Those that users have counted to its agreed end, before they could say how long an item is charged,
 * are charged as long as the lease lasts. Up to twelve parts that happen to end then are a debt, or a year's taxes.
 */
export function itemsOf(
  lease: Pick<StoredLease, 'items' | 'lease_type' | 'end_at' | 'next_invoice_start_at'>,
): LeaseItem[] {
  const { lease_type, end_at, next_invoice_start_at: next } = lease;
  const items = lease.items.map(withMonths);
  if (!next || lease_type === 'vacation_rental') return items;
  return items.map((item) => {
    const isCounted = isMonthly(item) && (item.repeat_total > 12 || /condom[ií]n/i.test(item.description));
    const lasts = item.ongoing === undefined && isCounted && reachesEnd(item, next, end_at.slice(0, 10));
    return lasts ? { ...item, ongoing: true } : item;
  });
}
