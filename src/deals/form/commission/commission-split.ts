import { percentOf, sumMoney } from '#core/money/money';
import type { PropertyContactLink } from '#properties/property';
import type { Deal, DealCommission } from '../../deal';
import { baseOf, netCommission } from '../../net-commission';
import type { PropertyReserve } from '../../property-reserve';
import { isPresent } from '../entries';

/** Who has a part in a property, and so in its commission. */
const EARNING_LINKS = ['realtor', 'indicator', 'listing broker'];

export function apportionmentTotal({ commissions }: Deal): number {
  return sumMoney(commissions.filter(isPresent).map(({ value }) => value));
}

function withNetCommission(deal: Deal): Deal {
  const commissions = evenedOut(deal);
  return { ...deal, commissions, net_commission: netCommission(deal, commissions.filter(isPresent)) };
}

/**
 * Two halves of an odd amount, each to the cent, are a cent more than the whole. Where the percentages say that
 * nothing is left over, or less than a cent, the last part takes the difference.
 */
function evenedOut(deal: Deal): DealCommission[] {
  const { commissions } = deal;
  const parts = commissions.filter(isPresent);
  const last = commissions.findLastIndex((entry) => isPresent(entry) && !entry.has_transaction && entry.value > 0);
  const left = netCommission(deal, parts);
  const percent = Number(parts.reduce((sum, { percentage }) => sum + percentage, 0).toFixed(4));
  const isRounded = Math.round(Math.abs(left) * 100) * 2 <= parts.length;
  // An amount that somebody has typed stays as it is.
  const byPercent = parts.every(({ percentage, value }) => value === percentOf(baseOf(deal), percentage));
  if (!left || last < 0 || !isRounded || !byPercent || percent > 100 || (left > 0 && percent < 100)) return commissions;
  return commissions.with(last, changed(commissions[last]!, { value: sumMoney([commissions[last]!.value, left]) }));
}

export function newCommission(given: Partial<DealCommission> = {}): DealCommission {
  const empty = { contact: null, function: '', percentage: 0, value: 0, description: '', due_date: null };
  return { ...empty, has_transaction: false, action: 'POST', ...given };
}

const changed = (entry: DealCommission, changes: Partial<DealCommission>): DealCommission => ({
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

/** The deal with other amounts. Parts keep their percentage of a new base, unless they stand in the books. */
export function withBase(deal: Deal, changes: Partial<Deal>): Deal {
  const next = { ...deal, ...changes };
  const base = baseOf(next);
  if (base === baseOf(deal)) return next;
  const commissions = next.commissions.map((entry) =>
    entry.has_transaction || !isPresent(entry) ? entry : changed(entry, shareByPercent(base, entry.percentage)),
  );
  return withNetCommission({ ...next, commissions });
}

type Gross = Pick<Deal, 'commission' | 'commission_percent'>;

export function grossByPercent({ value, commission }: Gross & Pick<Deal, 'value'>, percent: number): Gross {
  const commission_percent = Math.min(percent, 100);
  return { commission_percent, commission: percent > 0 ? percentOf(value, commission_percent) : commission };
}

export function grossByAmount({ value, commission_percent }: Gross & Pick<Deal, 'value'>, commission: number): Gross {
  if (commission <= 0) return { commission, commission_percent };
  return { commission, commission_percent: value ? (commission / value) * 100 : 0 };
}

/** At another value a percentage stays and the amount follows; without a percentage, the amount stays. */
export function grossAtValue({ commission, commission_percent }: Gross, value: number): Gross {
  const at = { value, commission, commission_percent };
  return commission_percent > 0 ? grossByPercent(at, commission_percent) : grossByAmount(at, commission);
}

/** The proposal whose property is the one that the commission is earned with. */
export function getPropertyProposal(reserves: readonly PropertyReserve[]): PropertyReserve | undefined {
  const proposals = reserves.filter(({ proposal, status }) => proposal && status !== 'canceled');
  return (
    proposals.find(({ status }) => status === 'active') ??
    proposals.toSorted((a, b) => Date.parse(b.end) - Date.parse(a.end))[0]
  );
}

export function commissionsOfLinks(
  links: readonly PropertyContactLink[],
  translate: (key: string) => string,
): DealCommission[] {
  return links
    .filter(({ link_type }) => EARNING_LINKS.includes(link_type))
    .map(({ contact_id, contact_code: code = '', contact_type: type, name, profile_image_url = null, link_type }) =>
      newCommission({
        contact: { db_id: String(contact_id), code, type, name, profile_image_url },
        function: translate(link_type),
      }),
    );
}

/** Whether something of the split is still to be booked. */
export function waitsForBooks({ commissions, generate_financial_income }: Deal): boolean {
  return generate_financial_income || commissions.some((entry) => isPresent(entry) && !entry.has_transaction);
}
