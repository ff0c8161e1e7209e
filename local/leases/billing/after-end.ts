import type { Services } from '#local/services';
import { standingInvoices } from '../lease-hooks.ts';
import type { StoredLease } from '../lease-records.ts';
import { periodAfter } from './invoice-periods.ts';
import { itemsOwed } from './last-invoices.ts';
import { nextDates, periodTermsOf } from './next-invoice.ts';

/** The invoices that were created for the end of a lease, unless they are canceled. */
export const lastInvoicesOf = (
  services: Pick<Services, 'db'>,
  database: string,
  { status, termination }: StoredLease,
): { code: string; isOpen: boolean }[] => {
  const ids = status === 'canceled' ? termination.installments.flatMap(({ invoice_id }) => invoice_id ?? []) : [];
  return (ids.length && standingInvoices.get(services)?.(database, ids)) || [];
};

/**
 * The items and dates of a canceled lease that runs again. Its last invoices have charged the rent up to the move-out
 * and the open items, so they aren't billed again.
 */
export function leftAfterEnd(
  services: Pick<Services, 'db'>,
  database: string,
  lease: StoredLease,
): Partial<StoredLease> {
  if (!lastInvoicesOf(services, database, lease).length) return {};
  const { move_out_date: last, calculate_proportional_days: byDays } = lease.termination;
  const { next_invoice_start_at: start, items } = lease;
  const owed = itemsOwed(lease);
  const next =
    byDays && last && start && start <= last
      ? nextDates(lease, periodAfter({ ...periodTermsOf(lease), end_at: last }, { start, end: last }))
      : {};
  return { ...next, items: items.filter((item) => !owed.includes(item)) };
}
