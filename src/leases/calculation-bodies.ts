import type { Day } from '#core/dates/day';
import { today } from '#core/dates/instant';
import { dayOf, type Lease, type LeaseOwner } from './lease';
import type { LeaseItem } from './lease-item';

/** Items marked "DELETE" are removed by the next save. */
const kept = (items: readonly LeaseItem[] | undefined): LeaseItem[] =>
  (items ?? []).filter((item) => item.action !== 'DELETE');

/**
 * The body for calculating the next invoice. `forGeneration` sends the dates of the last invoice, from which the server
 * counts on. `withReference` keeps the period that the user chose.
 */
export function nextInvoiceBody(
  lease: Lease,
  forGeneration: boolean,
  withReference: boolean,
  owners?: readonly LeaseOwner[],
): object {
  const { next_invoice_due_date, next_invoice_start_at, next_invoice_end_at } = lease;
  return {
    lease_code: lease.code,
    billing_mode: lease.billing_mode,
    value: lease.value,
    start_at: dayOf(lease.start_at),
    end_at: dayOf(lease.end_at),
    indeterminate: lease.indeterminate,
    due_day: lease.due_day,
    has_invoice: lease.has_invoice,
    management_fee: lease.management_fee,
    first_rental_installment: lease.first_rental_installment,
    irrf: lease.irrf,
    irrf_simplified_discount: lease.irrf_simplified_discount,
    irrf_management_fee_discount: lease.irrf_management_fee_discount,
    items: kept(lease.items).map((item) => ({
      behavior: item.behavior,
      value: item.value,
      description: item.description,
      charge_management_fee: item.charge_management_fee,
      until_due_date: item.until_due_date,
      include_in_dimob: item.include_in_dimob,
      start_date: item.start_date,
      // Monthly items cost only a part in the first and last months.
      ...(item.recurrent && {
        recurrent: true,
        repeat_index: item.repeat_index,
        repeat_total: item.repeat_total,
        monthly: item.monthly,
        ongoing: item.ongoing,
      }),
    })),
    first_rental_in_next_invoice: lease.first_rental_in_next_invoice,
    in_progress: lease.in_progress,
    tenants: lease.tenants,
    ...(lease.property && { property: { db_id: lease.property.db_id } }),
    ...(owners && { owners: owners.map(({ id, db_key, percentage }) => ({ id, db_key, percentage })) }),
    ...(forGeneration && {
      next_invoice_due_date,
      next_invoice_start_at,
      next_invoice_end_at,
      reference_date: next_invoice_due_date,
      in_progress: true,
    }),
    ...(withReference && { next_invoice_start_at, next_invoice_end_at }),
  };
}

/**
 * With the lease's code, the server knows its invoices. Without a day, it names the one on which a lease ends that is "ended".
 */
export const leaseEndBody = (
  { code, value, next_invoice_start_at, items, termination }: Lease,
  lastDay: Day | null,
): object => ({
  lease_code: code,
  value,
  next_invoice_start_at,
  items: kept(items),
  rescission_date: lastDay ?? today(),
  ...(lastDay ? { calculate_proportional_days: termination.calculate_proportional_days } : { status: 'ended' }),
});
