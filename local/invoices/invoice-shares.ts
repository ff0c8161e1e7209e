import { shareOut, sumMoney, toCents } from '#core/money/money';
import type { InvoiceItem } from '#invoices/invoice';
import { landlordAccountOf } from '#local/financial/landlord-book';
import { leaseRecords } from '#local/leases/lease-records';
import { ownersOf } from '#local/leases/next-invoice';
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

/** Whose money an invoice is that a user writes for a lease. The agency takes its fee from the rents alone. */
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
  if (!part.items && !part.discount) return { shares: [], payees: [], guaranteed: false };
  const percentages = owners.map((owner) => owner.percentage);
  const [sums, discounts] = [shareOut(part.items, percentages), shareOut(part.discount, percentages)];
  const shares = blank.map(({ percentage: _, ...share }, i) => ({
    ...share,
    account: landlordAccountOf(services, database, share.contact).db_id,
    items: sums[i]!,
    discount: discounts[i]!,
  }));
  const own = owners.map(({ id, percentage: percent }) => ({ id, percent, bank_account: null, split_pix: null }));
  return { shares, payees: lease.beneficiaries.length ? lease.beneficiaries : own, guaranteed: false };
}

/** The landlords share the difference that changed items make, as they share the rest. */
export function changedShares(
  shares: readonly InvoiceShare[],
  before: readonly InvoiceItem[],
  after: readonly InvoiceItem[],
): InvoiceShare[] {
  const [old, now] = [landlordsPart(before), landlordsPart(after)];
  const rents = shares.map((share) => share.rent);
  const weights = sumMoney(rents) ? rents : shares.map(() => 1);
  const [sums, discounts] = [
    shareOut(toCents(now.items - old.items), weights),
    shareOut(toCents(now.discount - old.discount), weights),
  ];
  return shares.map((share, i) => ({
    ...share,
    items: toCents(share.items + sums[i]!),
    discount: toCents(share.discount + discounts[i]!),
  }));
}
