import type { PropertyDealStatistics } from '../property-answers';

type Deal = PropertyDealStatistics['deals'][number];

export const sum = (counts: readonly number[]): number => counts.reduce((total, count) => total + (count || 0), 0);

/** A deal's progress in percent. `stage_position` is its place as if its pipeline had four stages. */
export function setProgress({ status, stage_position }: Pick<Deal, 'status' | 'stage_position'>): number {
  if (status !== 'in progress') return status === 'win' ? 100 : 0;
  return Math.round((stage_position / 4) * 100 - 10);
}
