import { percentOf, shareOut, sumMoney, toCents } from '#core/money/money';
import { isDiscount } from '#invoices/invoice';
import { concernsLandlords } from '#leases/item-kinds';
import { isWithholding, type LeaseItem } from '#leases/lease-item';

/** The fields of an item that decide who gets the money. */
export type SharedItem = Pick<
  LeaseItem,
  'description' | 'value' | 'behavior' | 'charge_management_fee' | 'until_due_date'
> & {
  landlords?: string[];
};

/** The agency's fee: a percentage of all items that bear it, plus a fixed amount. */
export interface FeeTerms {
  percent: number;
  amount: number;
  /** It includes the fee on the first rent, or a part of it. */
  first?: true;
}

export interface Owner {
  db_id: string;
  /** The share in the property. */
  percentage: number;
}

/** One landlord's share of an invoice. */
export interface LandlordShare {
  rent: number;
  /** Items that the landlord receives, minus those that the landlord pays. */
  items: number;
  withheld: number;
  fee: number;
  /** Reductions of the payout and of the fee if the tenant pays by the due date. */
  discount: number;
  fee_discount: number;
}

/** Splits an item among the owners: those named in `landlords`, or all. */
export function partsOfItem(
  { value, landlords = [] }: Pick<SharedItem, 'value' | 'landlords'>,
  owners: readonly Owner[],
): number[] {
  const named = owners.filter(({ db_id }) => landlords.includes(db_id));
  const concerned = named.length ? named : owners;
  const parts = shareOut(
    value,
    concerned.map(({ percentage }) => percentage),
  );
  return owners.map((owner) => parts[concerned.indexOf(owner)] ?? 0);
}

/** The rent of each owner, with the parts of these items. */
export function rentsWith(
  shares: readonly Pick<LandlordShare, 'rent'>[],
  items: readonly Pick<SharedItem, 'value' | 'landlords'>[],
  owners: readonly Owner[],
): number[] {
  const parts = items.map((item) => partsOfItem(item, owners));
  return shares.map(({ rent }, i) => sumMoney([rent, ...parts.map((values) => values[i])]));
}

/** Whether an item changes the rent that the landlords earn, as a discount for some months does. */
export const changesRent = (item: SharedItem & Pick<LeaseItem, 'include_in_dimob'>): boolean =>
  item.include_in_dimob && concernsLandlords(item) && !isWithholding(item) && !isDiscount(item);

/** Splits the rent and the items among the landlords, and calculates each one's fee. */
export function sharesOf(
  rent: number,
  items: readonly SharedItem[],
  owners: readonly Owner[],
  { percent, amount }: FeeTerms,
): LandlordShare[] {
  const sum = (some: readonly SharedItem[]): number[] => {
    const parts = some.map((item) => partsOfItem(item, owners));
    return owners.map((_, i) => sumMoney(parts.map((part) => part[i])));
  };
  const percentages = owners.map((owner) => owner.percentage);
  const [later, now] = [items.filter(isDiscount), items.filter((item) => !isDiscount(item))];
  const theirs = now.filter(concernsLandlords);
  const rents = shareOut(rent, percentages);
  // Credits can't make the fee negative, but the landlord gets the fee on returned rent back.
  const feesOn = (bases: readonly number[]): number[] => {
    const owed = bases.map((base, i) => Math.max(base, Math.min(rents[i]!, 0)));
    return shareOut(percentOf(sumMoney(owed), percent), owed);
  };
  const bearing = sum(now.filter((item) => item.charge_management_fee));
  const bases = rents.map((part, i) => toCents(part + bearing[i]!));
  const spared = sum(later.filter((item) => item.charge_management_fee));
  const [fees, agreed] = [feesOn(bases), shareOut(amount, percentages)];
  const feesInTime = feesOn(bases.map((base, i) => toCents(base + spared[i]!)));
  const own = sum(theirs.filter((item) => !isWithholding(item)));
  const withheld = sum(theirs.filter(isWithholding));
  const discounts = sum(later.filter(concernsLandlords));
  return owners.map((_, i) => ({
    rent: rents[i]!,
    items: own[i]!,
    withheld: -withheld[i]! || 0,
    fee: toCents(fees[i]! + agreed[i]!),
    discount: -discounts[i]! || 0,
    fee_discount: toCents(fees[i]! - feesInTime[i]!),
  }));
}
