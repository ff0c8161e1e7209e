import { type Day, daysBetween, weekdayOf, addDays } from '#core/dates/day';
import { percentOf, sumMoney, toCents } from '#core/money/money';
import type { Invoice } from './invoice';

type Terms = Pick<Invoice, 'original_value' | 'discount' | 'due_date' | 'fine_percent' | 'interest_percent'>;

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
export function amountDueOn(
  { original_value, discount, due_date, fine_percent, interest_percent }: Terms,
  day: Day,
): AmountDue {
  if (day <= lastDayInTime(due_date))
    return { discount, fine: 0, interest: 0, total: toCents(original_value - discount) };
  const fine = percentOf(original_value, fine_percent);
  const interest = percentOf(original_value, interest_percent * daysBetween(due_date, day));
  return { discount: 0, fine, interest, total: sumMoney([original_value, fine, interest]) };
}
