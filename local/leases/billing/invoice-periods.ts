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

/** What one invoice of a lease is for, and when it falls due. */
export interface InvoicePeriod {
  start: Day;
  end: Day;
  due: Day;
}

export interface PeriodTerms extends Pick<Lease, 'due_day' | 'billing_mode' | 'first_rental_in_next_invoice'> {
  start_at: Day;
  /** Null while the lease runs on. */
  end_at: Day | null;
}

/** The day on which rent falls due in the month of the given day; a month without it has its last day. */
function dueDayIn(month: Day, dueDay: string): Day {
  const last = lastOfMonth(month);
  const day = `${month.slice(0, 8)}${dueDay.padStart(2, '0')}`;
  return dueDay === LAST_DAY || day > last ? last : day;
}

/** Rent falls due on the first due day after its period or, billed early, on the one nearest to the period's beginning. */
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

/** A period as far as the lease runs. */
export function period(terms: PeriodTerms, start: Day, end: Day): InvoicePeriod {
  const last = terms.end_at && terms.end_at >= start && terms.end_at < end ? terms.end_at : end;
  return { start, end: last, due: dueDateOf(terms, start, last) };
}

/** From the first day to the end of its month, so that all later periods are whole months. Only the rest of a month can wait for the next one. */
export function firstPeriod(terms: PeriodTerms): InvoicePeriod {
  const { start_at, first_rental_in_next_invoice } = terms;
  const waits = first_rental_in_next_invoice && start_at !== firstOfMonth(start_at);
  return period(terms, start_at, lastOfMonth(addMonths(firstOfMonth(start_at), waits ? 1 : 0)));
}

/** The month that begins on a day. */
export const monthFrom = (terms: PeriodTerms, start: Day): InvoicePeriod => period(terms, start, lastDayOf(start, 1));

/** The month after a period. When a lease that ended within a month goes on, the rest of that month comes first. */
export function periodAfter(terms: PeriodTerms, { start, end }: Pick<InvoicePeriod, 'start' | 'end'>): InvoicePeriod {
  const next = addDays(end, 1);
  const wasCut = end === terms.end_at && wholeMonths(start, end) === undefined;
  return wasCut ? period(terms, next, lastOfMonth(next)) : monthFrom(terms, next);
}

/** When the bill behind an item is due that the invoice of a period charges. Older leases keep the date of the first one. */
export function billDate({ due_date, recurrent }: Partial<LeaseItem>, { start, due }: InvoicePeriod): Day {
  const first = readDay(due_date) ?? due;
  let months = 0;
  while (recurrent && addMonths(first, months) < earliestBillDate(start)) months++;
  return addMonths(first, months);
}

/** Whether the lease is over before the period begins. */
export const isBeyond = ({ end_at }: Pick<PeriodTerms, 'end_at'>, { start }: Pick<InvoicePeriod, 'start'>): boolean =>
  end_at !== null && start > end_at;

/** The next period to fall due, of a lease that was running already when it was registered. */
export function periodDueFrom(terms: PeriodTerms, day: Day): InvoicePeriod {
  const first = addMonths(firstOfMonth(day), -2);
  let next =
    first > terms.start_at
      ? period(terms, first, lastOfMonth(first))
      : firstPeriod({ ...terms, first_rental_in_next_invoice: false });
  while (next.due < day) next = periodAfter(terms, next);
  return next;
}
