import type { Deal } from '../deal';

/** How far a deal has come, in percent. Even in the last stage a tenth of the way is left until it is won. */
export function dealProgress({
  status,
  stage_position,
  stage_count,
}: Pick<Deal, 'status' | 'stage_position' | 'stage_count'>): number {
  if (status === 'win') return 100;
  if (status === 'lost' || !stage_count) return 0;
  return Math.max(0, Math.round((stage_position * 100) / stage_count - 10));
}
