import { addMonths, type Day } from '#core/dates/day';
import type { Lease } from './lease';

/**
 * The last day that is billed if the lease is ended today. A lease without a fixed end may have continued long after
 * `end_at`.
 */
export function lastBilledDay({ end_at, indeterminate }: Pick<Lease, 'end_at' | 'indeterminate'>, today: Day): Day {
  const end = end_at.slice(0, 10);
  const continued = indeterminate && addMonths(end, 1) <= today;
  return continued || end > today ? today : end;
}
