import type { Deal } from '../deal';
import type { DealStatusText } from '../deal-enums';

/** How far a deal has come, in percent. Even in the last stage a tenth of the way is left until it is won. */
export function stagePercentage(status: DealStatusText, position: number, stages: number): number {
  if (status === 'win') return 100;
  return position && stages ? Math.max(0, Math.round((position * 100) / stages - 10)) : 0;
}

/** In a list, a lost deal has come nowhere. */
export function dealProgress(deal: Pick<Deal, 'status' | 'stage_position' | 'stage_count'>): number {
  return deal.status === 'lost' ? 0 : stagePercentage(deal.status, deal.stage_position, deal.stage_count ?? 0);
}
