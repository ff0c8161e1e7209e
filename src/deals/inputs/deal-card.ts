import type { Deal } from '../deal';

/** The code as people write it: VND-12. */
export function dealCode({ code, pipeline_group_key: key }: Pick<Deal, 'code' | 'pipeline_group_key'>): string {
  const number = String(code ?? '');
  // Initials may be digits, too, which then stand in many a number.
  const isBare = /^\d+$/.test(number) || !number.includes(key);
  return number && key && isBare ? `${key}-${number}` : number;
}

export const isInProgress = ({ status }: Pick<Deal, 'status'>): boolean => !status || status === 'in progress';

/** Expired reserves count as something overdue. */
export function overdueCount(deal: Pick<Deal, 'activities_overdue' | 'reserves_expired'>): number {
  return (Number(deal.activities_overdue) || 0) + (Number(deal.reserves_expired) || 0);
}
