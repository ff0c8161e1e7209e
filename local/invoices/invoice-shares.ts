import { sumMoney } from '#core/money/money';
import type { InvoiceItem } from '#invoices/invoice';
import { concernsLandlords, isCredit } from '#leases/item-kinds';
import { landlordAccountOf } from '#local/financial/landlords/landlord-book';
import { type FeeTerms, type Owner, sharesOf } from '#local/leases/billing/landlord-shares';
import { feePercentOf, ownersOf } from '#local/leases/billing/next-invoice';
import { leaseRecords } from '#local/leases/lease-records';
import type { Services } from '#local/services';
import type { InvoiceDraft } from './invoice-saving.ts';
import { feeOf, type InvoiceShare, type StoredInvoice } from './invoice-records.ts';

type Belongings = Pick<StoredInvoice, 'shares' | 'payees' | 'guaranteed' | 'fee_terms'>;

/** The rent is the first item that is passed on and bears the fee, as in an invoice that a lease has asked for. */
export const rentItemOf = (items: readonly InvoiceItem[]): InvoiceItem | undefined =>
  items.find((item) => item.charge_management_fee && concernsLandlords(item) && !isCredit(item));

const split = (items: readonly InvoiceItem[], owners: readonly Owner[], fee: FeeTerms): ReturnType<typeof sharesOf> => {
  const rent = rentItemOf(items);
  const more = items.filter((item) => item !== rent);
  return sharesOf(rent?.value ?? 0, more, owners, fee);
};

/** Those that an invoice was written for, whoever owns the property today. */
export function landlordsIn(shares: readonly InvoiceShare[]): Owner[] {
  const hasRent = shares.some((share) => share.rent);
  return shares.map(({ contact, percentage, rent }) => ({
    db_id: String(contact),
    percentage: percentage ?? (hasRent ? rent : 1),
  }));
}

/** Whose money the items are, of an invoice that has been changed or written anew for the same rent. */
export function sharesAfter(
  services: Pick<Services, 'db'>,
  database: string,
  before: StoredInvoice,
  items: readonly InvoiceItem[],
): Belongings {
  const { shares, payees, guaranteed } = before;
  const owners = landlordsIn(shares);
  const lease = before.lease && leaseRecords(services).get(database, before.lease.db_id);
  const usual = { percent: lease ? feePercentOf(lease) : 0, amount: 0 };
  // Invoices of earlier times tell only what the fee came to.
  const rest = (): number =>
    sumMoney([...shares.map((share) => feeOf(share)), ...split(before.items, owners, usual).map(({ fee }) => -fee)]);
  const fee_terms = before.fee_terms ?? { ...usual, amount: rest() };
  return {
    shares: split(items, owners, fee_terms).map((share, i) => ({
      ...share,
      account: shares[i]!.account,
      contact: shares[i]!.contact,
      percentage: owners[i]!.percentage,
    })),
    payees,
    guaranteed,
    fee_terms,
  };
}

/** Whose money an invoice is that a user writes. A copy for the same period bills the same rent as the copied one. */
export function sharesOfDraft(
  services: Services,
  database: string,
  { lease: named, items, start_at, end_at }: InvoiceDraft,
  copied?: StoredInvoice,
): Partial<Belongings> {
  const lease = named && leaseRecords(services).get(database, named.db_id);
  if (!lease) return {};
  const sameRent =
    copied?.lease?.db_id === lease.db_id &&
    copied.start_at === start_at &&
    copied.end_at === end_at &&
    rentItemOf(items);
  if (sameRent && copied.shares.length) return sharesAfter(services, database, copied, items);
  const owners = ownersOf(services, database, lease);
  const fee_terms = { percent: feePercentOf(lease), amount: 0 };
  const parts = split(
    items,
    owners.map(({ id, percentage }) => ({ db_id: String(id), percentage })),
    fee_terms,
  );
  const concerned = parts.some(
    ({ rent, items: own, withheld, fee, discount }) => rent || own || withheld || fee || discount,
  );
  if (!concerned) return {};
  const own = owners.map(({ id, percentage: percent }) => ({ id, percent, bank_account: null, split_pix: null }));
  return {
    shares: parts.map((share, i) => ({
      ...share,
      account: landlordAccountOf(services, database, owners[i]!.id).db_id,
      contact: owners[i]!.id,
      percentage: owners[i]!.percentage,
    })),
    payees: lease.beneficiaries.length ? lease.beneficiaries : own,
    guaranteed: false,
    fee_terms,
  };
}
