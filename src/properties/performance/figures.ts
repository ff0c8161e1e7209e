import type { PropertyDealStatistics } from '../property-answers';

type Deal = PropertyDealStatistics['deals'][number];

export const sum = (counts: readonly number[]): number => counts.reduce((total, count) => total + (count || 0), 0);

/** A deal's progress in percent. The last stage counts as 90, because only a won deal is at 100. */
export function setProgress({
  status,
  stage_position,
  stage_count = 0,
}: Pick<Deal, 'status' | 'stage_position' | 'stage_count'>): number {
  if (status !== 'in progress') return status === 'win' ? 100 : 0;
  return Math.max(0, Math.round((stage_position / Math.max(4, stage_count, stage_position)) * 100 - 10));
}
