import {
  addDays,
  addMonths,
  type Day,
  daysBetween,
  firstOfMonth,
  lastDayOf,
  lastOfMonth,
  readDay,
} from '#core/dates/day';
import { wholeMonths } from '#leases/rent';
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
function dueDayIn(month: Day, dueDay: string): Day {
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
    const near = [-1, 0, 1].map((months) => dueDayIn(addMonths(firstOfMonth(start), months), due_day));
    return near.reduce((best, day) =>
      Math.abs(daysBetween(start, day)) < Math.abs(daysBetween(start, best)) ? day : best,
    );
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

/**
 * The following month. If the end of the lease had cut the period and the lease now continues, the rest of that month
 * comes first.
 */
export function periodAfter(terms: PeriodTerms, { start, end }: Pick<InvoicePeriod, 'start' | 'end'>): InvoicePeriod {
  const next = addDays(end, 1);
  const wasCut = end === terms.end_at && wholeMonths(start, end) === undefined;
  return wasCut ? period(terms, next, lastOfMonth(next)) : monthFrom(terms, next);
}

/**
 * The due date of the bill that an item charges in this period. For repeated items `due_date` may be that of the first
 * bill.
 */
export function billDate({ due_date, recurrent }: Partial<LeaseItem>, { start, due }: InvoicePeriod): Day {
  const first = readDay(due_date) ?? due;
  let months = 0;
  while (recurrent && addMonths(first, months) < earliestBillDate(start)) months++;
  return addMonths(first, months);
}

/** True if the lease ends before the period starts. */
export const isBeyond = ({ end_at }: Pick<PeriodTerms, 'end_at'>, { start }: Pick<InvoicePeriod, 'start'>): boolean =>
  end_at !== null && start > end_at;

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
