import { percentOf, shareOut, sumMoney, toCents } from '#core/money/money';
import type { InvoiceItem } from '#invoices/invoice';
import { landlordAccountOf } from '#local/financial/landlords/landlord-book';
import { leaseRecords } from '#local/leases/lease-records';
import { ownersOf } from '#local/leases/billing/next-invoice';
import type { Services } from '#local/services';
import type { InvoiceShare, StoredInvoice } from './invoice-records.ts';

const LANDLORDS = ['charge_tenant_and_onlend', 'credit_tenant_and_charge_landlord'];

/** What of the items is the landlords' to have or to bear, in any case and only in time. */
function landlordsPart(items: readonly InvoiceItem[]): { items: number; discount: number } {
  const theirs = items.filter((item) => LANDLORDS.includes(item.behavior));
  const later = theirs.filter((item) => item.until_due_date && item.value < 0);
  const discount = -sumMoney(later.map((item) => item.value)) || 0;
  return { items: toCents(sumMoney(theirs.map((item) => item.value)) + discount), discount };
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
  first?.charge_management_fee && first.behavior === 'charge_tenant_and_onlend' ? first.value : 0;

/** Whose money an invoice is that a user writes for a lease. */
export function sharesOfLease(
  services: Services,
  database: string,
  leaseId: number,
  items: readonly InvoiceItem[],
): Pick<StoredInvoice, 'shares' | 'payees' | 'guaranteed'> {
  const lease = leaseRecords(services).get(database, leaseId)!;
  const owners = ownersOf(services, database, lease);
  const blank = owners.map(({ id, percentage }) => ({
    contact: id,
    percentage,
    rent: 0,
    items: 0,
    withheld: 0,
    fee: 0,
    discount: 0,
  }));
  const part = landlordsPart(items);
  const [rent, fee] = [rentOf(items), Math.max(feeOf(items, feePercentOf(services, database, leaseId)), 0)];
  if (!part.items && !part.discount && !fee) return { shares: [], payees: [], guaranteed: false };
  const percentages = owners.map((owner) => owner.percentage);
  const [rents, sums, fees, discounts] = [rent, toCents(part.items - rent), fee, part.discount].map((amount) =>
    shareOut(amount, percentages),
  );
  const shares = blank.map((share, i) => ({
    ...share,
    account: landlordAccountOf(services, database, share.contact).db_id,
    rent: rents![i]!,
    items: sums![i]!,
    fee: fees![i]!,
    discount: discounts![i]!,
  }));
  const own = owners.map(({ id, percentage: percent }) => ({ id, percent, bank_account: null, split_pix: null }));
  return { shares, payees: lease.beneficiaries.length ? lease.beneficiaries : own, guaranteed: false };
}

/** The landlords share the difference that changed items make, as they share the rest. */
export function changedShares(
  shares: readonly InvoiceShare[],
  before: readonly InvoiceItem[],
  after: readonly InvoiceItem[],
  feePercent = 0,
): InvoiceShare[] {
  const [old, now] = [landlordsPart(before), landlordsPart(after)];
  const rents = shares.map((share) => share.rent);
  const weights = sumMoney(rents) ? rents : shares.map(() => 1);
  const more = (amount: number): number[] => shareOut(toCents(amount), weights);
  const rent = rentOf(before) && rentOf(after) && rentOf(after) - rentOf(before);
  const [ownRents, sums, discounts] = [
    more(rent),
    more(now.items - old.items - rent),
    more(now.discount - old.discount),
  ];
  const fees = more(feeOf(after, feePercent) - feeOf(before, feePercent));
  return shares.map((share, i) => ({
    ...share,
    rent: toCents(share.rent + ownRents[i]!),
    items: toCents(share.items + sums[i]!),
    fee: Math.max(toCents(share.fee + fees[i]!), 0),
    discount: toCents(share.discount + discounts[i]!),
  }));
}
