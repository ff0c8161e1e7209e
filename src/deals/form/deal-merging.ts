/*
 * Merges field by field when the edits hold no value or the deal's amounts are as they were at
 * opening. Otherwise the user's switches, value and gross commission are put on top of the latest
 * deal in that order, and the split is merged on that base. Clashes go into the caller's array.
 */
import { clashingValues, mergedEdits } from '#core/fields/merged-edits';
import { differ } from '#core/utils/differ';
import type { Clash } from '#core/utils/merged-lines';
import { pick } from '#core/utils/pick';
import { grossAtValue, withBase, withNetCommission, withValue } from '../commission-amounts';
import type { Deal } from '../deal';
import { amountsOf } from './deal-draft';

/**
 * Merges a user's edits into the latest deal, `now`. If others have changed its amounts since it was opened, those that
 * depend on each other are calculated again.
 */
export function mergedDeal(edits: Partial<Deal>, opened: Deal, now: Deal, clashes: Clash[]): Partial<Deal> {
  if (edits.value === undefined || !differ(amountsOf(now), amountsOf(opened)))
    return mergedEdits(edits, opened, now, clashes);

  const own = { ...opened, ...edits };
  const isOwn = (name: keyof Deal): boolean => own[name] !== opened[name];
  // What the new value alone does to the opened deal. A gross commission equal to this isn't
  // counted as the user's own edit.
  const followed = isOwn('value') ? withValue(opened, own.value) : opened;
  const hasOwnGross = own.commission !== followed.commission || own.commission_percent !== followed.commission_percent;
  const switches = ['commission_mode_calc', 'generate_financial_income', 'generate_gross_receipt'] as const;
  let deal = withBase(now, pick(own, switches.filter(isOwn)));
  if (isOwn('value')) deal = withValue(deal, own.value);
  if (hasOwnGross) deal = withBase(deal, grossAtValue(own, deal.value));

  const base = pick(deal, ['value', 'commission', 'commission_percent', 'commission_mode_calc']);
  // With the same base in the three versions, differences caused by the base don't look like edits
  // to the split.
  const [mine, old, latest] = [own, opened, now].map((one) => withBase(one, base));
  const merged = mergedEdits({ ...edits, ...amountsOf(mine!) }, old!, latest!, clashes);
  // The shared base hides clashes in these fields, so the unaltered deals are compared.
  clashes.push(...clashingValues(pick(own, hasOwnGross ? ['value', 'commission'] : ['value']), opened, now));
  return { ...merged, ...amountsOf(withNetCommission({ ...deal, commissions: merged.commissions! })) };
}
