import { addDays, addMonths, type Day, monthsBegun } from '#core/dates/day';
import { isMonthly, type LeaseItem } from '#leases/lease-item';
import { billAfter, billIn, type InvoicePeriod } from './invoice-periods.ts';

/**
 * The items that remain after an invoice. A repeated bill gets a new due date, and loses its bar code. If the last day
 * of the lease has cut the month (`cut`), the rest of the monthly items is charged in case the lease goes on.
 */
export function itemsAfter(items: readonly LeaseItem[], period: InvoicePeriod, cut = false): LeaseItem[] {
  return items.flatMap((item) => {
    const waits = (item.start_date ?? '') > period.due;
    if (waits || (cut && isMonthly(item))) return item;
    if (!item.recurrent || item.repeat_index >= item.repeat_total) return [];
    const next = { repeat_index: item.repeat_index + 1, ...billAfter(billIn(item, period)) };
    return { ...item, ...next, bar_code: '', autopay_on_due_date: false };
  });
}

/** The items as they were when `start` was the first day to bill, if that is now the day `next`. */
export function itemsBefore(items: readonly LeaseItem[], start: Day, next: Day): LeaseItem[] {
  const months = monthsBegun(start, addDays(next, -1));
  return items.map((item) =>
    isMonthly(item)
      ? {
          ...item,
          repeat_index: Math.max(item.repeat_index - months, 1),
          due_date: addMonths(item.due_date, -months),
        }
      : item,
  );
}
