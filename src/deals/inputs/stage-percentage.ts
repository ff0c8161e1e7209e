import type { Deal } from '../deal';
import type { DealStatusText } from '../deal-enums';

/** The progress of a deal in percent. Only won deals reach 100; the last stage is 90. */
export function stagePercentage(status: DealStatusText, position: number, stages: number): number {
  if (status === 'win') return 100;
  return position && stages ? Math.max(0, Math.round((position * 100) / stages - 10)) : 0;
}

/** Lists show no progress for lost deals. */
export function dealProgress(deal: Pick<Deal, 'status' | 'stage_position' | 'stage_count'>): number {
  return deal.status === 'lost' ? 0 : stagePercentage(deal.status, deal.stage_position, deal.stage_count ?? 0);
}
