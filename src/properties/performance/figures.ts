import type { PropertyDealStatistics } from '../property-answers';

type Deal = PropertyDealStatistics['deals'][number];

export const sum = (counts: readonly number[]): number => counts.reduce((total, count) => total + (count || 0), 0);

/** In percent. The last stage stands at 90, however many a pipeline has: only a won deal is done. */
export function setProgress({
  status,
  stage_position,
  stage_count = 0,
}: Pick<Deal, 'status' | 'stage_position' | 'stage_count'>): number {
  if (status !== 'in progress') return status === 'win' ? 100 : 0;
  return Math.max(0, Math.round((stage_position / Math.max(4, stage_count, stage_position)) * 100 - 10));
}
