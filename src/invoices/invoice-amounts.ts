import { type Day, daysBetween } from '#core/dates/day';
import { workingDayBefore, workingDayFrom } from '#core/dates/working-days';
import { percentOf, sumMoney, toCents } from '#core/money/money';
import type { Invoice } from './invoice';
import { isOwed } from '#invoices/invoice-choices';

type Terms = Pick<Invoice, 'original_value' | 'discount' | 'due_date' | 'fine_percent' | 'interest_percent'> &
  Partial<Pick<Invoice, 'payments'>>;

export interface AmountDue {
  /** The discount that still applies on that day. */
  discount: number;
  fine: number;
  interest: number;
  total: number;
}

/** What was paid for an invoice, without money that the payer gets back. */
export const receivedFor = ({ payments, overpaid_value = 0 }: Pick<Invoice, 'payments' | 'overpaid_value'>): number =>
  sumMoney([...payments.map((payment) => payment.value), -overpaid_value]);

/** The amount still to be paid on a day, and the fine and interest in it. `agreed` replaces the calculated ones. */
export function openOn(
  invoice: Terms & Pick<Invoice, 'payments'>,
  day: Day,
  agreed?: number,
): { open: number; interest: number } {
  const { fine, interest, discount } = amountDueOn(invoice, day);
  const extra = toCents(agreed ?? fine + interest);
  return { open: sumMoney([invoice.original_value, -discount, extra, -receivedFor(invoice)]), interest: extra };
}

/**
 * How much a payment exceeds what is due, as when somebody pays an old slip of a lowered invoice. Late payers owe what the
 * bank has added, and banks may count another day of interest.
 */
export function overpaidBy(
  invoice: Terms & Pick<Invoice, 'payments'>,
  day: Day,
  value: number,
  agreed?: number,
): number {
  const { open, interest } = openOn(invoice, day, agreed);
  const more = toCents(value - Math.max(open, 0));
  return more > (interest ? percentOf(invoice.original_value, invoice.interest_percent) : 0) ? more : 0;
}

/** Whether what a payment leaves open is waived: payers and banks round amounts. */
export const isWaived = ({ original_value }: Pick<Invoice, 'original_value'>, rest: number): boolean =>
  rest > 0 && rest <= Math.min(percentOf(original_value, 1), 1);

const lastPaymentOf = ({ payments }: Pick<Invoice, 'payments'>): Payment | undefined => payments.toSorted(byDay).at(-1);

/** Whether part payments cover an invoice, as after a discount on the rest. */
export function isCovered(invoice: Terms & Pick<Invoice, 'payments'>): boolean {
  const last = lastPaymentOf(invoice);
  const open = last ? openOn(invoice, last.paid_at).open : Infinity;
  return open <= 0 || isWaived(invoice, open);
}

/** The payments, with the late charges until the last one as agreed, so that they stay when the invoice changes. */
export function withAgreedCharges(invoice: Terms & Pick<Invoice, 'payments'>): Invoice['payments'] {
  const last = lastPaymentOf(invoice);
  const { fine, interest } = amountDueOn(invoice, last?.paid_at ?? invoice.due_date);
  const late_charges = toCents(fine + interest);
  return invoice.payments.map((payment) => (payment === last && late_charges ? { ...payment, late_charges } : payment));
}

/** The amount still to be paid on a day, without the discount for paying in time. */
export const owedOn = (invoice: Terms & Pick<Invoice, 'payments'>, day: Day): number =>
  openOn({ ...invoice, discount: 0 }, day).open;

/**
 * Whether this amount pays the invoice on that day, with or without the late charges and the discount. Small
 * differences are waived.
 */
export function settles(invoice: Terms & Pick<Invoice, 'payments'>, day: Day, value: number): boolean {
  const amounts = [openOn(invoice, day).open, openOn(invoice, day, 0).open, owedOn(invoice, day)];
  return amounts.some((amount) => amount === value || isWaived(invoice, toCents(amount - value)));
}

/** The amount for lists: what is still owed, or the total of a closed invoice. */
export const amountOf = (invoice: Invoice, today: Day): number =>
  isOwed(invoice) ? owedOn(invoice, today) : invoice.total_value;

/** An invoice that is due on a day without banking can be paid on the next working day. */
const lastDayInTime = workingDayFrom;

export const isOverdue = (invoice: Pick<Invoice, 'status' | 'due_date'>, today: Day): boolean =>
  isOwed(invoice) && today > lastDayInTime(invoice.due_date);

/** Open invoices with a due date up to this one are overdue. */
export const lastOverdueDate = workingDayBefore;

/** The amount of an invoice on a day, with the discount before the due date, and fine and interest after it. */
export function amountDueOn(terms: Terms, day: Day): AmountDue {
  const discount = day <= lastDayInTime(terms.due_date) ? terms.discount : 0;
  const { fine, interest } = lateCharges(terms, day);
  return { discount, fine, interest, total: sumMoney([terms.original_value, -discount, fine, interest]) };
}

/** Fine and interest on the part that wasn't paid in time. Late payments cover these charges before the rest. */
function lateCharges(
  { original_value, due_date, fine_percent, interest_percent, payments = [] }: Terms,
  day: Day,
): { fine: number; interest: number } {
  const lastDay = lastDayInTime(due_date);
  const past: Payment[] = payments.filter(({ paid_at }) => paid_at <= day).toSorted(byDay);
  let [owed, fine, interest, covered, since] = [original_value, 0, 0, 0, due_date];
  for (const { paid_at, value, late_charges } of [...past, { paid_at: day, value: 0 }]) {
    if (paid_at > lastDay) {
      if (since === due_date) fine = percentOf(owed, fine_percent);
      interest = toCents(interest + percentOf(owed, interest_percent * daysBetween(since, paid_at)));
      since = paid_at;
    }
    // An agreed amount replaces all charges up to that day. Interest continues on later days.
    if (late_charges !== undefined) [fine, interest] = [0, late_charges];
    const more = Math.min(value, toCents(fine + interest - covered));
    covered = toCents(covered + more);
    owed = Math.max(toCents(owed - value + more), 0);
  }
  return { fine, interest };
}

type Payment = Pick<Invoice['payments'][number], 'paid_at' | 'value' | 'late_charges'>;

const byDay = (one: Payment, other: Payment): number => one.paid_at.localeCompare(other.paid_at);
