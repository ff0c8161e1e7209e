import { sumMoney, toCents } from '#core/money/money';
import { type InvoiceItem, rentItemOf } from '#invoices/invoice';
import { concernsLandlords } from '#leases/item-kinds';
import { landlordAccountOf } from '#local/financial/landlords/landlord-book';
import { type FeeTerms, type Owner, sharesOf } from '#local/leases/billing/landlord-shares';
import { feePercentOf, ownersOf, payeesOf } from '#local/leases/billing/next-invoice';
import { leaseRecords } from '#local/leases/lease-records';
import type { Services } from '#local/services';
import type { InvoiceInput } from './invoice-saving.ts';
import type { InvoiceShare, StoredInvoice } from './invoice-records.ts';

type Belongings = Pick<StoredInvoice, 'shares' | 'payees' | 'guaranteed' | 'deducts_debts' | 'fee_terms'>;

/** The landlords when the invoice was created, who may have sold the property since. */
export function landlordsIn(shares: readonly InvoiceShare[]): Owner[] {
  const hasRent = shares.some((share) => share.rent);
  return shares.map(({ contact, percentage, rent }) => ({
    db_id: String(contact),
    percentage: percentage ?? (hasRent ? rent : 1),
  }));
}

/** The lines of the rent. A last invoice has one for each month whose rent it returns. */
export function rentLinesOf(items: readonly InvoiceItem[]): InvoiceItem[] {
  const first = rentItemOf(items);
  return items.filter((item) => item === first || (!!item.covers && !item.covers.item));
}

function sharesFor(
  services: Pick<Services, 'db'>,
  database: string,
  items: readonly InvoiceItem[],
  owners: readonly Owner[],
  fee: FeeTerms,
): InvoiceShare[] {
  const rents = rentLinesOf(items);
  const more = items.filter((item) => !rents.includes(item));
  const parts = sharesOf(sumMoney(rents.map(({ value }) => value)), more, owners, fee);
  return owners.map(({ db_id, percentage }, i) => ({
    ...parts[i]!,
    account: landlordAccountOf(services, database, Number(db_id)).db_id,
    contact: Number(db_id),
    percentage,
  }));
}

/** The landlords' shares after a change of the items, or for a copy that bills the same rent. */
export function sharesAfter(
  services: Pick<Services, 'db'>,
  database: string,
  before: StoredInvoice,
  items: readonly InvoiceItem[],
): Pick<Belongings, 'shares' | 'fee_terms'> {
  const owners = landlordsIn(before.shares);
  const lease = before.lease && leaseRecords(services).get(database, before.lease.db_id);
  const usual = { percent: lease ? feePercentOf(lease) : 0, amount: 0 };
  const feesIn = (shares: readonly InvoiceShare[]): number => sumMoney(shares.map(({ fee }) => fee));
  // Older invoices have only the amount of the fee.
  const amount = (): number =>
    toCents(feesIn(before.shares) - feesIn(sharesFor(services, database, before.items, owners, usual)));
  const fee_terms = before.fee_terms ?? { ...usual, amount: amount() };
  return { shares: sharesFor(services, database, items, owners, fee_terms), fee_terms };
}

/**
 * The landlords' shares of an invoice that a user creates. A copy for the same period bills the same rent with the same
 * landlords and fee.
 */
export function sharesOfDraft(
  services: Services,
  database: string,
  { lease: named, items, start_at, end_at }: InvoiceInput,
  copied?: StoredInvoice,
): Partial<Belongings> {
  const lease = named && leaseRecords(services).get(database, named.db_id);
  if (!lease) return {};
  const owners = ownersOf(services, database, lease);
  const payees = payeesOf(lease, owners);
  const sameRent =
    copied?.lease?.db_id === lease.db_id &&
    copied.start_at === start_at &&
    copied.end_at === end_at &&
    rentItemOf(items);
  if (sameRent && copied.shares.length) {
    const { shares, guaranteed, deducts_debts } = copied;
    // If the property was sold since, the previous landlords are still the payees.
    const stillTheirs = shares.every(({ contact }) => owners.some(({ id }) => id === contact));
    return {
      ...sharesAfter(services, database, copied, items),
      payees: stillTheirs ? payees : copied.payees,
      guaranteed,
      ...(deducts_debts && { deducts_debts }),
    };
  }
  const fee_terms = { percent: feePercentOf(lease), amount: 0 };
  const today = owners.map(({ id, percentage }) => ({ db_id: String(id), percentage }));
  // Invoices without items for the landlords have no shares.
  const theirs = items.some((item) => concernsLandlords(item) || (item.charge_management_fee && fee_terms.percent));
  return theirs ? { shares: sharesFor(services, database, items, today, fee_terms), payees, fee_terms } : {};
}
