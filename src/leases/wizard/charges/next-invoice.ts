import { addDays, type Day, lastOfMonth, partsOf, readDay } from '#core/dates/day';
import { isKept } from '../../inputs/items/item-rules';
import type { Lease } from '../../lease';
import type { NextInvoiceAnswer } from '../../lease-answers';
import { LAST_DAY, type LeaseStatus } from '../../lease-enums';
import { isWithholding } from '../../lease-item';
import { withFederalIncomeTax } from './lease-items';

/** What the next invoice's days follow from. After an invoice the period has begun, and only its due date and its end can move. */
export function periodTerms(lease: Lease): string {
  const { due_day, billing_mode, start_at, end_at, in_progress, first_rental_in_next_invoice } = lease;
  const first = lease.has_invoice ? [] : [start_at, in_progress, first_rental_in_next_invoice];
  return [due_day, billing_mode, lease.indeterminate || end_at, ...first].join();
}

/** Whether the lease is over before its next period begins. */
export const isBeyondEnd = ({ indeterminate, end_at, next_invoice_start_at: start }: Lease): boolean =>
  !indeterminate && !!start && start > end_at.slice(0, 10);

/** What its amount follows from besides; the words of an item are not among it. */
export function amountTerms(lease: Lease): unknown {
  const items = lease.items.filter((item) => isKept(item) && !isWithholding(item) && item.value);
  const payer = lease.tenants.find((tenant) => tenant.payer);
  const { irrf, irrf_simplified_discount, irrf_management_fee_discount } = lease;
  return [
    lease.value,
    items.map((item) => [item.value, item.until_due_date, item.start_date, item.charge_management_fee]),
    irrf && [
      payer?.type,
      lease.property?.db_id,
      irrf_simplified_discount,
      irrf_management_fee_discount && [lease.management_fee, lease.first_rental_installment],
    ],
  ];
}

/** Whether there is a rent to bill, and enough is known of it. A lease that is canceled now still needs its open period. */
export function hasNextInvoice(lease: Lease): boolean {
  const billed = lease.status === 'active' || lease.status === 'in_progress';
  const needed = billed || (lease.status === 'canceled' && !lease.next_invoice_start_at);
  const known = lease.value > 0 && !!readDay(lease.start_at) && !!readDay(lease.end_at);
  return lease.lease_type !== 'vacation_rental' && needed && known;
}

/** The first invoice is for the rest of a month. */
export const isProportional = (lease: Lease): boolean =>
  !lease.has_invoice && !lease.in_progress && !lease.first_rental_in_next_invoice;

/** Whether a lease that rested, and had been billed before, goes on. */
export function goesOnAgain(lease: Lease, opened: Pick<Lease, 'status'>): boolean {
  const resting: readonly LeaseStatus[] = ['ended', 'canceled', 'suspended'];
  const again = resting.includes(opened.status) && lease.status === 'active' && lease.lease_type !== 'vacation_rental';
  return again && (lease.has_invoice || lease.in_progress);
}

/** From when on such a lease is billed, where that time may be paid already, or not owed. */
export function billedAgainFrom(lease: Lease, opened: Lease, today: Day): Day | null {
  const start = lease.next_invoice_start_at;
  if (!start || !goesOnAgain(lease, opened) || isBeyondEnd(lease)) return null;
  const { installments, move_out_date } = opened.termination;
  const charged = installments.some((part) => part.invoice_id) && (move_out_date ?? '') >= start;
  return start < today || charged ? start : null;
}

/** The server's answer in the lease. Days that were chosen stay, but not a due date that has passed. */
export function withAnswer(lease: Lease, answer: NextInvoiceAnswer, updateDates: boolean, today: Day): Partial<Lease> {
  const { next_invoice_value, next_invoice_due_date, next_invoice_generate_in } = answer;
  const { next_invoice_start_at, next_invoice_end_at } = answer;
  const overdue = (lease.next_invoice_due_date ?? '') < today;
  return {
    next_invoice_value,
    items: withFederalIncomeTax(lease.items, lease.irrf ? (answer.federal_income_tax ?? []) : [], today),
    ...((updateDates || overdue) && { next_invoice_due_date, next_invoice_generate_in }),
    ...(updateDates && { next_invoice_start_at, next_invoice_end_at }),
  };
}

/** A period and due date that somebody has chosen. Later invoices are due on the same day of their months. */
export function withReference(lease: Lease, [start, end, due]: readonly [Day, Day, Day]): Partial<Lease> {
  const due_day = due === lastOfMonth(due) ? LAST_DAY : String(partsOf(due).day);
  return {
    next_invoice_start_at: start,
    next_invoice_end_at: end,
    next_invoice_due_date: due,
    next_invoice_generate_in: addDays(due, -lease.next_invoice_generate_days_before),
    // A due date that was left alone may be today only because the usual day has passed.
    ...(due !== lease.next_invoice_due_date && { due_day }),
  };
}
