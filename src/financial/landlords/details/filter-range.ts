import type { Day } from '#core/dates/day';

export interface FilterRange {
  start_at: Day | null;
  end_at: Day | null;
}

/** Sets one end of the range and corrects the other: both are set or none, and the end never comes before the start. */
export function withEnd(
  { start_at, end_at }: Partial<FilterRange>,
  end: keyof FilterRange,
  day: Day | null,
): FilterRange {
  if (!day) return { start_at: null, end_at: null };
  if (end === 'start_at') return { start_at: day, end_at: end_at && end_at > day ? end_at : day };
  return { start_at: start_at && start_at < day ? start_at : day, end_at: day };
}
