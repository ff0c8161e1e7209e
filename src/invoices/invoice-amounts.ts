import { type Day, daysBetween, weekdayOf, addDays } from '#core/dates/day';
import { percentOf, sumMoney, toCents } from '#core/money/money';
import type { Invoice } from './invoice';

type Terms = Pick<Invoice, 'original_value' | 'discount' | 'due_date' | 'fine_percent' | 'interest_percent'> &
  Partial<Pick<Invoice, 'payments'>>;

export interface AmountDue {
  /** The discount is still to be had. */
  discount: number;
  fine: number;
  interest: number;
  total: number;
}

export const receivedFor = ({ payments }: Pick<Invoice, 'payments'>): number =>
  sumMoney(payments.map((payment) => payment.value));

/** What is still to be paid on a day, and how much of it is for late payment. */
export function openOn(
  invoice: Terms & Pick<Invoice, 'payments'>,
  day: Day,
  agreed?: number,
): { open: number; interest: number } {
  const { fine, interest, discount } = amountDueOn(invoice, day);
  const extra = toCents(agreed ?? fine + interest);
  return { open: sumMoney([invoice.original_value, -discount, extra, -receivedFor(invoice)]), interest: extra };
}

/** Who pays on the first working day after a weekend pays in time. */
function lastDayInTime(due: Day): Day {
  return addDays(due, { 0: 1, 6: 2 }[weekdayOf(due)] ?? 0);
}

/** What is to be paid for an invoice on a day: less in time, more when it is late. */
export function amountDueOn(terms: Terms, day: Day): AmountDue {
  const { original_value, discount, due_date } = terms;
  if (day <= lastDayInTime(due_date))
    return { discount, fine: 0, interest: 0, total: toCents(original_value - discount) };
  const { fine, interest } = lateCharges(terms, day);
  return { discount: 0, fine, interest, total: sumMoney([original_value, fine, interest]) };
}

/** Only what wasn't paid in time costs more. A late payment covers the fine and the interest before the rest. */
function lateCharges(
  { original_value, due_date, fine_percent, interest_percent, payments = [] }: Terms,
  day: Day,
): { fine: number; interest: number } {
  const inTime = payments.filter(({ paid_at }) => paid_at <= lastDayInTime(due_date));
  const late = payments.filter((payment) => !inTime.includes(payment) && payment.paid_at <= day);
  let owed = Math.max(toCents(original_value - receivedFor({ payments: inTime })), 0);
  const fine = percentOf(owed, fine_percent);
  let [interest, uncovered, since] = [0, fine, due_date];
  for (const { paid_at, value } of [...late.toSorted(byDay), { paid_at: day, value: 0 }]) {
    const more = percentOf(owed, interest_percent * daysBetween(since, paid_at));
    [interest, uncovered, since] = [toCents(interest + more), toCents(uncovered + more), paid_at];
    const covered = Math.min(value, uncovered);
    uncovered = toCents(uncovered - covered);
    owed = Math.max(toCents(owed - value + covered), 0);
  }
  return { fine, interest };
}

const byDay = (one: { paid_at: Day }, other: { paid_at: Day }): number => one.paid_at.localeCompare(other.paid_at);
