import { sumMoney } from '#core/money/money';
import type { Deal } from './deal';

type Gross = Pick<Deal, 'commission_mode_calc' | 'value' | 'commission'>;

/** What the parts of a commission are counted from. */
export function baseOf({ commission_mode_calc: mode, value, commission }: Gross): number {
  return mode === 'incorporators' ? value : commission;
}

/** What the parts leave of it. */
export function netCommission(deal: Gross, parts: readonly { value: number }[]): number {
  return sumMoney([baseOf(deal), ...parts.map(({ value }) => -value)]);
}
