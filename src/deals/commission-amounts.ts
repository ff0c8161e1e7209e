import { percentOf, sumMoney } from '#core/money/money';
import { isPresent } from '#deals/form/entries';
import type { Deal, DealCommission } from './deal';

/** Calculates commissions, for the form and the local services alike. */
type Part = Pick<DealCommission, 'percentage' | 'value' | 'has_transaction' | 'is_adjustable' | 'action'>;
type Gross = Pick<Deal, 'commission' | 'commission_percent'>;
type Amounts = Gross & Pick<Deal, 'value' | 'commission_mode_calc' | 'net_commission'> & { commissions: Part[] };

/** The amount to which the parts' percentages apply. */
export function baseOf({ commission_mode_calc: mode, value, commission }: Omit<Amounts, 'commissions'>): number {
  return mode === 'incorporators' ? value : commission;
}

const isFixed = ({ has_transaction, is_adjustable }: Part): boolean => has_transaction && !is_adjustable;

export function apportionmentTotal({ commissions }: Pick<Amounts, 'commissions'>): number {
  return sumMoney(commissions.filter(isPresent).map(({ value }) => value));
}

/** The base without all parts. */
export function netCommission(deal: Amounts): number {
  return sumMoney([baseOf(deal), -apportionmentTotal(deal)]);
}

/**
 * What the agency keeps of its commission. If the parts are percentages of the price, the net commission contains the
 * developer's money too.
 */
export function ownCommission(deal: Amounts): number {
  if (deal.commission_mode_calc !== 'incorporators') return deal.net_commission;
  return Math.max(0, sumMoney([deal.commission, -apportionmentTotal(deal)]));
}

export function withNetCommission<T extends Amounts>(deal: T): T {
  const even = { ...deal, commissions: evenedOut(deal) };
  return { ...even, net_commission: netCommission(even) };
}

/**
 * Corrects rounding: two halves of an odd amount, each rounded to the cent, are a cent more than the whole. If the
 * percentages leave nothing, or less than a cent, the last part takes the difference.
 */
function evenedOut(deal: Amounts): Part[] {
  const { commissions } = deal;
  const parts = commissions.filter(isPresent);
  const last = commissions.findLastIndex((entry) => isPresent(entry) && !isFixed(entry) && entry.value > 0);
  const left = netCommission(deal);
  const percent = Number(parts.reduce((sum, { percentage }) => sum + percentage, 0).toFixed(4));
  const isRounded = Math.round(Math.abs(left) * 100) * 2 <= parts.length;
  // Amounts that the user has typed aren't corrected.
  const byPercent = parts.every(({ percentage, value }) => value === percentOf(baseOf(deal), percentage));
  if (!left || last < 0 || !isRounded || !byPercent || percent > 100 || (left > 0 && percent < 100)) return commissions;
  return commissions.with(last, changed(commissions[last]!, { value: sumMoney([commissions[last]!.value, left]) }));
}

const changed = <T extends Part>(entry: T, changes: Partial<T>): T => ({
  ...entry,
  action: entry.action ?? 'PUT',
  ...changes,
});

export function withEntry(deal: Deal, index: number, changes: Partial<DealCommission>): Deal {
  const commissions = deal.commissions.with(index, changed(deal.commissions[index]!, changes));
  return withNetCommission({ ...deal, commissions });
}

type Share = Pick<DealCommission, 'percentage' | 'value'>;

export function shareByPercent(base: number, percent: number): Share {
  const percentage = Math.min(percent, 100);
  return { percentage, value: percentOf(base, percentage) };
}

export function shareByAmount(base: number, value: number): Share {
  if (value > base) return { percentage: 100, value: base };
  return { percentage: base ? Number(((value / base) * 100).toFixed(4)) : 0, value };
}

/**
 * Changes the deal's amounts. Parts keep their percentage of the new base, except paid ones. If the percentages now apply
 * to another amount, parts keep what was agreed: 40 % of the commission must not become 40 % of the price.
 */
export function withBase<T extends Amounts>(deal: T, changes: Partial<T>): T {
  const next = { ...deal, ...changes };
  const { commission_mode_calc } = deal;
  const [before, followed, base] = [baseOf(deal), baseOf({ ...next, commission_mode_calc }), baseOf(next)];
  if (followed === before && base === before) return next;
  const commissions = next.commissions.map((entry) => {
    if (isFixed(entry) || !isPresent(entry)) return entry;
    const { percentage, value } = entry;
    const agreed = followed === before ? value : shareByPercent(followed, percentage).value;
    return changed(entry, agreed && base !== followed ? shareByAmount(base, agreed) : shareByPercent(base, percentage));
  });
  return withNetCommission({ ...next, commissions });
}

export function grossByPercent({ value, commission }: Gross & Pick<Deal, 'value'>, percent: number): Gross {
  const commission_percent = Math.min(percent, 100);
  return { commission_percent, commission: percent > 0 ? percentOf(value, commission_percent) : commission };
}

export function grossByAmount({ value, commission_percent }: Gross & Pick<Deal, 'value'>, commission: number): Gross {
  if (commission <= 0) return { commission, commission_percent };
  return { commission, commission_percent: value ? (commission / value) * 100 : 0 };
}

/** The commission at another deal value: it follows its percentage, or stays the same without one. */
export function grossAtValue({ commission, commission_percent }: Gross, value: number): Gross {
  const at = { value, commission, commission_percent };
  return commission_percent > 0 ? grossByPercent(at, commission_percent) : grossByAmount(at, commission);
}

/**
 * Changes the deal's value and all amounts that depend on it. `gross` is the commission from before the user began to
 * type the value.
 */
export function withValue<T extends Amounts>(deal: T, value: number, gross: Gross = deal): T {
  return withBase(deal, { value, ...grossAtValue(gross, value) } as Partial<T>);
}
