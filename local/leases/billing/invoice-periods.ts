import { addDays, addMonths, type Day, firstOfMonth, lastDayOf, lastOfMonth, partsOf, readDay } from '#core/dates/day';
import { wholeMonths } from './rent.ts';
import { LAST_DAY } from '#leases/lease-enums';
import type { Lease } from '#leases/lease';
import { earliestBillDate, type LeaseItem } from '#leases/lease-item';

/** The period and due date of an invoice. */
export interface InvoicePeriod {
  start: Day;
  end: Day;
  due: Day;
}

export interface PeriodTerms extends Pick<Lease, 'due_day' | 'billing_mode' | 'first_rental_in_next_invoice'> {
  start_at: Day;
  /** Null if the lease has no fixed end. */
  end_at: Day | null;
}

/** The due day in the month of the given day, or the last day of a shorter month. */
export function dueDayIn(month: Day, dueDay: string): Day {
  const last = lastOfMonth(month);
  const day = `${month.slice(0, 8)}${dueDay.padStart(2, '0')}`;
  return dueDay === LAST_DAY || day > last ? last : day;
}

/**
 * The due date is the first due day after the period. If billed early, it is the due day nearest to the period's start.
 */
export function dueDateOf(
  { due_day, billing_mode }: Pick<Lease, 'due_day' | 'billing_mode'>,
  start: Day,
  end: Day,
): Day {
  if (billing_mode === 'early') {
    // Count each month as 31 days. Otherwise two rents would be due on the 15th of February, and none in March.
    const day = due_day === LAST_DAY ? 31 : Number(due_day);
    const distance = (months: number): number => Math.abs(31 * months + day - partsOf(start).day);
    const nearest = [0, -1, 1].reduce((best, months) => (distance(months) < distance(best) ? months : best));
    return dueDayIn(addMonths(firstOfMonth(start), nearest), due_day);
  }
  const same = dueDayIn(end, due_day);
  return same > end ? same : dueDayIn(addMonths(firstOfMonth(end), 1), due_day);
}

/** A period, cut at the end of the lease. */
export function period(terms: PeriodTerms, start: Day, end: Day): InvoicePeriod {
  const last = terms.end_at && terms.end_at >= start && terms.end_at < end ? terms.end_at : end;
  return { start, end: last, due: dueDateOf(terms, start, last) };
}

/**
 * The first period lasts to the end of the month, so that later ones are whole months. With
 * `first_rental_in_next_invoice`, a partial month is billed together with the next one.
 */
export function firstPeriod(terms: PeriodTerms): InvoicePeriod {
  const { start_at, first_rental_in_next_invoice } = terms;
  const waits = first_rental_in_next_invoice && start_at !== firstOfMonth(start_at);
  return period(terms, start_at, lastOfMonth(addMonths(firstOfMonth(start_at), waits ? 1 : 0)));
}

/** The month that starts on the given day. */
export const monthFrom = (terms: PeriodTerms, start: Day): InvoicePeriod => period(terms, start, lastDayOf(start, 1));

/** Whether the end of the lease cuts this period within a month. */
export const isCut = (
  { end_at }: Pick<PeriodTerms, 'end_at'>,
  { start, end }: Pick<InvoicePeriod, 'start' | 'end'>,
): boolean => end === end_at && wholeMonths(start, end) === undefined;

/**
 * The following month. If the end of the lease had cut the period and the lease now continues, the rest of that month
 * comes first.
 */
export function periodAfter(terms: PeriodTerms, { start, end }: Pick<InvoicePeriod, 'start' | 'end'>): InvoicePeriod {
  const next = addDays(end, 1);
  return isCut(terms, { start, end }) ? period(terms, next, lastOfMonth(next)) : monthFrom(terms, next);
}

/**
 * The period after an invoice. Rent that is billed early may be paid on a late day of its own month: if the user has chosen
 * that for an invoice, the next one is due a month later, not on the same day.
 */
export function periodAfterInvoice(terms: PeriodTerms, { start, end, due }: InvoicePeriod): InvoicePeriod {
  const next = periodAfter(terms, { start, end });
  const isWithin = terms.billing_mode === 'early' && start <= due && due <= end && due !== dueDateOf(terms, start, end);
  if (!isWithin || next.due !== due) return next;
  return { ...next, due: dueDayIn(addMonths(firstOfMonth(due), 1), terms.due_day) };
}

type Bill = Pick<LeaseItem, 'due_date' | 'bill_day'>;

/** The bill of the next month. After a shorter month it is due on its usual day again. */
export function billAfter({ due_date, bill_day = 0 }: Bill): Bill {
  const { day } = partsOf(due_date);
  const usual = due_date === lastOfMonth(due_date) ? Math.max(day, bill_day) : day;
  const next = dueDayIn(addMonths(firstOfMonth(due_date), 1), String(usual));
  return { due_date: next, bill_day: usual > partsOf(next).day ? usual : undefined };
}

/**
 * The bill that an item charges in this period. Repeated items of older leases have the due date of the first bill. Take
 * the first one then that can still be paid when the invoice is generated, usually ten days before it is due.
 */
export function billIn({ due_date, bill_day, recurrent }: Partial<LeaseItem>, { start, due }: InvoicePeriod): Bill {
  let bill: Bill = { due_date: readDay(due_date) ?? due, bill_day };
  // Months differ in length, so later bills may be a few days farther from their period than the one that the user chose.
  const isOld = recurrent && bill.due_date < addDays(earliestBillDate(start), -3);
  while (isOld && bill.due_date < addDays(due, -10)) bill = billAfter(bill);
  return bill;
}

/** True if the lease ends before the period starts. */
export const isBeyond = ({ end_at }: Pick<PeriodTerms, 'end_at'>, { start }: Pick<InvoicePeriod, 'start'>): boolean =>
  end_at !== null && start > end_at;

/** True if the lease goes on after the period. */
export const isFollowed = (terms: PeriodTerms, one: InvoicePeriod): boolean =>
  !isBeyond(terms, periodAfter(terms, one));

/** The next period to be due, for a lease that had started before it was registered. */
export function periodDueFrom(terms: PeriodTerms, day: Day): InvoicePeriod {
  const first = addMonths(firstOfMonth(day), -2);
  let next =
    first > terms.start_at
      ? period(terms, first, lastOfMonth(first))
      : firstPeriod({ ...terms, first_rental_in_next_invoice: false });
  while (next.due < day) next = periodAfter(terms, next);
  return next;
}
