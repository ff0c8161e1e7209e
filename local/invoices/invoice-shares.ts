import { percentOf, shareOut, sumMoney, toCents } from '#core/money/money';
import { type InvoiceItem, isDiscount } from '#invoices/invoice';
import { concernsLandlords, isCredit } from '#leases/item-kinds';
import { landlordAccountOf } from '#local/financial/landlords/landlord-book';
import { leaseRecords } from '#local/leases/lease-records';
import { ownersOf } from '#local/leases/billing/next-invoice';
import type { Services } from '#local/services';
import type { InvoiceShare, StoredInvoice } from './invoice-records.ts';

interface Part {
  contact: number;
  /** Which part is this landlord's, beside those of the others. */
  weight: number;
}

/** What of an item's value falls to each: it concerns all, unless it names some. */
export function partsOfItem({ value, landlords = [] }: InvoiceItem, parts: readonly Part[]): number[] {
  const named = parts.filter(({ contact }) => landlords.includes(String(contact)));
  const concerned = named.length ? named : parts;
  const shares = shareOut(
    value,
    concerned.map(({ weight }) => weight),
  );
  return parts.map((part) => shares[concerned.indexOf(part)] ?? 0);
}

/** What of the items is each landlord's to have or to bear, in any case and only in time. */
function partsOfItems(items: readonly InvoiceItem[], parts: readonly Part[]): { items: number; discount: number }[] {
  const sums = parts.map(() => ({ items: 0, discount: 0 }));
  for (const item of items) {
    if (!concernsLandlords(item)) continue;
    for (const [i, part] of partsOfItem(item, parts).entries()) {
      const sum = sums[i]!;
      if (isDiscount(item)) sum.discount = toCents(sum.discount - part);
      else sum.items = toCents(sum.items + part);
    }
  }
  return sums;
}

/** A fee that was agreed as an amount is the same part of any other rent. */
export function feePercentOf(services: Pick<Services, 'db'>, database: string, leaseId?: number): number {
  const lease = leaseId ? leaseRecords(services).get(database, leaseId) : undefined;
  if (!lease || lease.management_fee.management_type === 'own_properties') return 0;
  return lease.management_fee.percent || (lease.value && (100 * lease.management_fee.value) / lease.value);
}

const feeOf = (items: readonly InvoiceItem[], percent: number): number =>
  percentOf(sumMoney(items.flatMap((item) => (item.charge_management_fee ? item.value : []))), percent);

/** The first item is the rent where it is passed on and bears the fee, as in the copy of a lease's own invoice. */
const rentOf = ([first]: readonly InvoiceItem[]): number =>
  first?.charge_management_fee && concernsLandlords(first) && !isCredit(first) ? first.value : 0;

/** Whose money an invoice is that a user writes for a lease. */
export function sharesOfLease(
  services: Services,
  database: string,
  leaseId: number,
  items: readonly InvoiceItem[],
): Pick<StoredInvoice, 'shares' | 'payees' | 'guaranteed'> {
  const lease = leaseRecords(services).get(database, leaseId)!;
  const owners = ownersOf(services, database, lease);
  const sums = partsOfItems(
    items,
    owners.map(({ id, percentage }) => ({ contact: id, weight: percentage })),
  );
  const [rent, fee] = [rentOf(items), Math.max(feeOf(items, feePercentOf(services, database, leaseId)), 0)];
  if (!fee && sums.every((sum) => !sum.items && !sum.discount)) return { shares: [], payees: [], guaranteed: false };
  const percentages = owners.map((owner) => owner.percentage);
  const [rents, fees] = [shareOut(rent, percentages), shareOut(fee, percentages)];
  const shares = owners.map(({ id, percentage }, i) => ({
    account: landlordAccountOf(services, database, id).db_id,
    contact: id,
    percentage,
    rent: rents[i]!,
    items: toCents(sums[i]!.items - rents[i]!),
    withheld: 0,
    fee: fees[i]!,
    discount: sums[i]!.discount,
  }));
  const own = owners.map(({ id, percentage: percent }) => ({ id, percent, bank_account: null, split_pix: null }));
  return { shares, payees: lease.beneficiaries.length ? lease.beneficiaries : own, guaranteed: false };
}

/** The landlords share the difference that changed items make, as they share the rest; an item of some of them is theirs. */
export function changedShares(
  shares: readonly InvoiceShare[],
  before: readonly InvoiceItem[],
  after: readonly InvoiceItem[],
  feePercent = 0,
): InvoiceShare[] {
  const rents = shares.map((share) => share.rent);
  const weights = shares.map((share) => share.percentage ?? (sumMoney(rents) ? share.rent : 1));
  const parts = shares.map(({ contact }, i) => ({ contact, weight: weights[i]! }));
  const [old, now] = [partsOfItems(before, parts), partsOfItems(after, parts)];
  const more = (amount: number): number[] => shareOut(toCents(amount), weights);
  const ownRents = more(rentOf(before) && rentOf(after) && rentOf(after) - rentOf(before));
  const fees = more(feeOf(after, feePercent) - feeOf(before, feePercent));
  return shares.map((share, i) => ({
    ...share,
    rent: toCents(share.rent + ownRents[i]!),
    items: sumMoney([share.items, now[i]!.items, -old[i]!.items, -ownRents[i]!]),
    fee: Math.max(toCents(share.fee + fees[i]!), 0),
    discount: sumMoney([share.discount, now[i]!.discount, -old[i]!.discount]),
  }));
}
