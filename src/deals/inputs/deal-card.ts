import type { Deal } from '../deal';

/** The server's words when a group has no room for another star. */
export const TOO_MANY_FAVORITES = 'Can only have 10 favorite deals per pipeline group';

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
