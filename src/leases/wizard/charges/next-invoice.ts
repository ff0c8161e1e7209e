import {
  addDays,
  addMonths,
  type Day,
  firstOfMonth,
  lastOfMonth,
  monthsBetween,
  partsOf,
  readDay,
} from '#core/dates/day';
import { isKept } from '../../inputs/items/item-rules';
import { wasBilledElsewhere } from '../../has-run';
import type { Lease } from '../../lease';
import type { NextInvoiceAnswer } from '../../lease-answers';
import { LAST_DAY, type LeaseStatus } from '../../lease-enums';
import { isManaged } from '../../item-kinds';
import { isMonthly, isWithholding, type LeaseItem } from '../../lease-item';
import { withFederalIncomeTax } from './lease-items';

/**
 * The fields that determine the dates of the next invoice. After the first invoice the start of the period is fixed.
 */
export function periodTerms(lease: Lease): string {
  const { due_day, billing_mode, start_at, end_at, in_progress, first_rental_in_next_invoice } = lease;
  const first = lease.has_invoice ? [] : [start_at, in_progress, first_rental_in_next_invoice];
  return [due_day, billing_mode, lease.indeterminate || end_at, ...first].join();
}

/** True if the lease ends before its next invoice period begins. */
export const isBeyondEnd = ({ indeterminate, end_at, next_invoice_start_at: start }: Lease): boolean =>
  !indeterminate && !!start && start > end_at.slice(0, 10);

/** The other fields that determine the invoice's amount. */
export function amountTerms(lease: Lease): unknown {
  const items = lease.items.filter((item) => isKept(item) && !isWithholding(item) && item.value);
  const payer = lease.tenants.find((tenant) => tenant.payer);
  const { irrf, irrf_simplified_discount, irrf_management_fee_discount } = lease;
  return [
    lease.value,
    items.map((item) => [
      item.value,
      item.until_due_date,
      item.start_date,
      item.charge_management_fee,
      // A discount on the rent lowers the withheld tax.
      item.include_in_dimob && item.behavior,
      isMonthly(item),
      item.ongoing,
    ]),
    irrf && [
      payer?.type,
      lease.property?.db_id,
      irrf_simplified_discount,
      irrf_management_fee_discount && [lease.management_fee, lease.first_rental_installment],
    ],
  ];
}

/** Whether the lease has a next invoice that can be calculated. */
export function hasNextInvoice(lease: Lease): boolean {
  const billed = lease.status === 'active' || lease.status === 'in_progress';
  const known = lease.value > 0 && !!readDay(lease.start_at) && !!readDay(lease.end_at);
  return lease.lease_type !== 'vacation_rental' && billed && known;
}

/** True if the first invoice covers only the rest of a month. */
export const isProportional = (lease: Lease): boolean =>
  !lease.has_invoice && !lease.in_progress && !lease.first_rental_in_next_invoice;

/** True if the user reactivates an ended, canceled or suspended lease that was billed before. */
export function isReactivated(lease: Lease, opened: Pick<Lease, 'status'>): boolean {
  const resting: readonly LeaseStatus[] = ['ended', 'canceled', 'suspended'];
  const again = resting.includes(opened.status) && lease.status === 'active' && lease.lease_type !== 'vacation_rental';
  return again && (lease.has_invoice || lease.in_progress);
}

/** The changes from the server's answer. Dates that the user chose stay, except for a due date in the past. */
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

/**
 * The items after the first invoice has moved by some months, because those were billed elsewhere. Their bills were paid
 * elsewhere too, so the repeated ones move along, unless their due date already fits the new month.
 */
export function withMovedBills({ items, next_invoice_due_date: due }: Lease, months: number): LeaseItem[] {
  const fits = due && months > 0 ? firstOfMonth(addMonths(due, months)) : null;
  return items.map((item) => {
    const follows = isKept(item) && isManaged(item) && item.recurrent && !(fits && item.due_date >= fits);
    return follows ? { ...item, due_date: addMonths(item.due_date, months), action: item.action ?? 'PUT' } : item;
  });
}

type Reference = readonly [start: Day, end: Day, due: Day];

/** The changes for a period and due date that the user chose. Later invoices are due on the same day of the month. */
export function withReference(lease: Lease, [start, end, due]: Reference): Partial<Lease> {
  const due_day = due === lastOfMonth(due) ? LAST_DAY : String(partsOf(due).day);
  const before = lease.next_invoice_start_at;
  const months = wasBilledElsewhere(lease) && before ? monthsBetween(before, start) : 0;
  const period = {
    next_invoice_start_at: start,
    next_invoice_end_at: end,
    ...(months && { items: withMovedBills(lease, months) }),
  };
  // `withAnswer` takes the due date of the new period, unless rent that is billed early is due within it.
  const fits = lease.billing_mode === 'early' && start <= due && due <= end;
  const follows = start !== lease.next_invoice_start_at && due === lease.next_invoice_due_date && !fits;
  if (wasBilledElsewhere(lease) && follows) return { ...period, next_invoice_due_date: null };
  return {
    ...period,
    next_invoice_due_date: due,
    next_invoice_generate_in: addDays(due, -lease.next_invoice_generate_days_before),
    // Keep `due_day` if the user left the due date unchanged: that date may be today only because the usual day has
    // passed.
    ...(due !== lease.next_invoice_due_date && { due_day }),
  };
}
