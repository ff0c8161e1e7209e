import type { Deal } from '../deal';
import { DealStatus, dealStatus } from '../deal-enums';

/** The full code, such as "VND-12". */
export function dealCode({ code, pipeline_group_key: key }: Pick<Deal, 'code' | 'pipeline_group_key'>): string {
  const number = String(code ?? '');
  // The group's key may consist of digits, which a number may contain by chance.
  const isBare = /^\d+$/.test(number) || !number.includes(key);
  return number && key && isBare ? `${key}-${number}` : number;
}

export const isInProgress = (deal: Pick<Deal, 'status'>): boolean => dealStatus(deal) === DealStatus.in_progress;

/** Overdue activities and expired reserves. */
export function overdueCount(deal: Pick<Deal, 'activities_overdue' | 'reserves_expired'>): number {
  return (Number(deal.activities_overdue) || 0) + (Number(deal.reserves_expired) || 0);
}
