import type { Day } from '#core/dates/day';

export interface FilterRange {
  start_at: Day | null;
  end_at: Day | null;
}

/** The range after one of its ends was set. It never ends before it starts, and has both ends or none. */
export function withEnd(
  { start_at, end_at }: Partial<FilterRange>,
  end: keyof FilterRange,
  day: Day | null,
): FilterRange {
  if (!day) return { start_at: null, end_at: null };
  if (end === 'start_at') return { start_at: day, end_at: end_at && end_at > day ? end_at : day };
  return { start_at: start_at && start_at < day ? start_at : day, end_at: day };
}
