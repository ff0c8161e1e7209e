import type { Lease } from './lease';

/** Whether a stored lease was running, and not only being prepared or entered for the record. */
export const hasBegun = ({ db_id, status }: { db_id: string | number | null; status: Lease['status'] }): boolean =>
  !!db_id && (status === 'active' || status === 'suspended');

/** Whether a lease or contract was billed elsewhere until its next invoice. Only the user knows up to which day. */
export const wasBilledElsewhere = (one: { in_progress: boolean; has_invoice: boolean }): boolean =>
  one.in_progress && !one.has_invoice;

/** Whether nothing more is billed of a stay: it was canceled, also if it is called ended now, or entered for the record. */
export const isStaySettled = ({ status, termination }: Pick<Lease, 'status' | 'termination'>): boolean =>
  status === 'canceled' || (status === 'ended' && !!termination.move_out_date);
