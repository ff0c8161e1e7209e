import { percentOf } from '#core/money/money';
import type { LeaseSummary, ManagementFee } from './lease';

/** The fee on a rent. A fee without a percentage is the same for every rent. */
export const feeOn = (rent: number, { percent, value }: Pick<ManagementFee, 'percent' | 'value'>): number =>
  percent ? percentOf(rent, percent) : value;

/** The agency's fee for lists: on the rent, else on the first rent; null if there is neither. */
export function leaseManagementValue({
  value,
  management_fee,
}: Pick<LeaseSummary, 'value' | 'management_fee'>): number | null {
  if (management_fee?.management_type === 'own_properties') return 0;
  const percent = management_fee?.percent || management_fee?.first_rent_percent;
  return percent ? percentOf(value, percent) : null;
}
