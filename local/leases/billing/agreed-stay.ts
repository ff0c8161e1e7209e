import { pick } from '#core/utils/pick';
import type { LeaseItem } from '#leases/lease-item';
import { isOver, type StoredLease } from '../lease-records.ts';

const TERM = ['end_at', 'duration'] as const;

/**
 * Keeps what was agreed for a stay while it is over: its end may move to the day on which the guests leave, and users may add items
 * for canceling it. If the stay goes on, it has its agreed end again, unless the user has chosen another, and loses these items.
 */
export function agreedFor(before: StoredLease, changes: Partial<StoredLease>): Partial<StoredLease> {
  const after = { ...before, ...changes };
  const { agreed } = before;
  if (after.lease_type !== 'vacation_rental') return {};
  if (isOver(after)) {
    const items = before.items.map(({ id = '' }) => id);
    return { agreed: { ...pick(before, TERM), ...(after.status === 'canceled' && { items }), ...agreed } };
  }
  if (!agreed) return {};
  return {
    ...(after.end_at === before.end_at && pick(agreed, TERM)),
    items: after.items.filter(({ id }) => !isAdded(before, id)),
    agreed: undefined,
  };
}

/** Whether an item was added because the guests leave early, or don't come. */
export const isAdded = ({ agreed }: Pick<StoredLease, 'agreed'>, id: LeaseItem['id']): boolean =>
  !!agreed?.items && !!id && !agreed.items.includes(id);
