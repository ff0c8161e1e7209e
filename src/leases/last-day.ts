import { addDays, type Day } from '#core/dates/day';
import type { Lease } from './lease';

type Ending = Pick<Lease, 'status' | 'end_at' | 'indeterminate' | 'next_invoice_start_at'>;

/** Whether a stored lease was running, and not only being prepared or entered for the record. */
export const hasBegun = ({ db_id, status }: { db_id: string | number | null; status: Lease['status'] }): boolean =>
  !!db_id && (status === 'active' || status === 'suspended');

/** Whether a lease or contract was billed elsewhere until its next invoice. Only the user knows up to which day. */
export const wasBilledElsewhere = (one: { in_progress: boolean; has_invoice: boolean }): boolean =>
  one.in_progress && !one.has_invoice;

/** The probable last day of a lease that is ended today. `lease` has the status that it had before. */
export function probableLastDay(
  { status, end_at, indeterminate, next_invoice_start_at: next }: Ending,
  today: Day,
): Day {
  const end = end_at.slice(0, 10);
  const last = indeterminate || end > today ? today : end;
  // Nothing was billed while the lease was suspended.
  const billed = status === 'suspended' && next ? addDays(next, -1) : last;
  return billed < last ? billed : last;
}

/** The last day that is billed when a lease ends. */
export const lastBilledDay = (lease: Ending & Pick<Lease, 'termination'>, today: Day): Day =>
  lease.termination.move_out_date ?? probableLastDay(lease, today);
