import { differ } from '#core/utils/differ';
import { isFee, isPayout, payoutTypes } from '#financial/landlords/entry-kinds';
import type { EntryPart } from '#financial/landlords/landlord-account';
import { sumMoney } from '#core/money/money';
import { isDiscount, rentItemOf } from '#invoices/invoice';
import { agencyDay } from '#local/settings/agency-day';
import {
  bookLandlordEntry,
  changeLandlordEntry,
  entriesOfInvoice,
  removeLandlordEntry,
} from '#local/financial/landlords/landlord-book';
import { landlordEntries, type StoredLandlordEntry } from '#local/financial/landlords/landlord-records';
import { propertyRecords } from '#local/properties/property-records';
import type { Services } from '#local/services';
import { sayFor } from '#local/settings/parameters';
import {
  earnsDiscount,
  feeOf,
  incomeOf,
  invoiceRecords,
  type InvoiceShare,
  type SettledCost,
  type StoredInvoice,
} from './invoice-records.ts';
import { concernsLandlords } from '#leases/item-kinds';
import { isWithholding } from '#leases/lease-item';
import { partsOfItem } from '#local/leases/billing/landlord-shares';
import { landlordsIn } from './invoice-shares.ts';

/** The landlord's part of each item other than the rent. */
function itemsFor(
  { items, shares }: Pick<StoredInvoice, 'items' | 'shares'>,
  { account, items: value }: InvoiceShare,
): EntryPart[] {
  const owners = landlordsIn(shares);
  const place = shares.findIndex((share) => share.account === account);
  const rent = shares.some((share) => share.rent) ? rentItemOf(items) : undefined;
  const own = items
    .filter((item) => item !== rent && concernsLandlords(item) && !isDiscount(item) && !isWithholding(item))
    .map((item) => ({ description: item.description, value: partsOfItem(item, owners)[place]! }));
  // The shares of older invoices may have been rounded differently.
  return sumMoney(own.map((part) => part.value)) === value ? own : [{ description: 'Outros itens', value }];
}

/** The parts of a landlord's income; empty if there is only one. */
export function partsOf(
  invoice: Pick<StoredInvoice, 'items' | 'shares'>,
  share: InvoiceShare,
  inTime = false,
): EntryPart[] {
  const { rent, withheld, discount, late = 0 } = share;
  const parts = [
    { description: 'Aluguel', value: rent },
    ...itemsFor(invoice, share),
    { description: 'Multa e juros', value: late },
    { description: 'IRRF', value: -withheld },
    { description: 'Desconto de pontualidade', value: inTime ? -discount : 0 },
  ].filter((part) => part.value);
  return parts.length > 1 ? parts : [];
}

/** The property's fields in transactions and landlords' entries. */
export function placeOf(
  services: Pick<Services, 'db'>,
  database: string,
  id: number | null,
): {
  property_id: string | null;
  property_address: string;
  property_address_complement: string;
  property_code: string;
} {
  const home = id ? propertyRecords(services).get(database, id) : undefined;
  const [address = '', complement = ''] = [home?.address, home?.address_complement];
  return {
    property_id: home ? String(home.db_id) : null,
    property_address: [address, complement].filter(Boolean).join(' - '),
    property_address_complement: complement ?? '',
    property_code: home?.code ?? '',
  };
}

/** Books each landlord's income and fee. The entries are settled when the tenant has paid. */
export function bookShares(services: Services, database: string, invoice: StoredInvoice): void {
  const { db_id, shares, description, due_date, lease, guaranteed: guaranteed_rental, created_at } = invoice;
  if (!shares.length) return;
  const place = placeOf(services, database, invoice.property_id);
  const common = {
    invoice_id: String(db_id),
    lease,
    ...place,
    due_date,
    paid_at: due_date,
    guaranteed_rental,
    created_at,
  };
  const category = { category: invoice.category, subcategory: invoice.subcategory };
  for (const share of shares) {
    const income = incomeOf(share);
    // The income is negative if the landlord's costs are higher than the rent. A discount may cost something later.
    if (income || share.discount)
      bookLandlordEntry(services, database, share.account, {
        ...common,
        ...category,
        description,
        transaction_type: income < 0 ? 'expense' : 'invoice',
        value: income,
        parts: partsOf(invoice, share),
      });
    const isFirst = !!invoice.fee_terms?.first && share.fee > 0;
    if (share.fee)
      bookLandlordEntry(services, database, share.account, {
        ...common,
        description: isFirst ? '' : sayFor(services, database)('Taxa de administração'),
        // The agency gives back its fee on returned rent.
        transaction_type: share.fee < 0 ? 'income' : isFirst ? 'first_management_fee' : 'management_fee',
        value: share.fee,
      });
  }
}

const amountsOf = (share: InvoiceShare): number[] => {
  const { account, rent, items, withheld, discount, fee, fee_discount = 0 } = share;
  return [account, rent, items, withheld, discount, fee, fee_discount];
};

/**
 * Updates the landlords' entries of a changed invoice. Amounts that users have corrected stay if the shares do.
 * `passOnGuaranteed` moves the payouts of a guaranteed rent to their new day.
 */
export function rebookShares(
  services: Services,
  database: string,
  invoice: StoredInvoice,
  before: StoredInvoice,
): void {
  const { due_date, description, shares } = invoice;
  if (differ(shares.map(amountsOf), before.shares.map(amountsOf))) {
    dropEntries(services, database, invoice);
    return bookShares(services, database, invoice);
  }
  const entries = entriesOfInvoice(services, database, invoice.db_id);
  const moves = !keepsPayoutDays(invoice, entries);
  for (const entry of entries) {
    if (entry.joined || hasLeft(entry)) continue;
    if (isPayout(entry) && !invoice.guaranteed) removeLandlordEntry(services, database, entry.db_id);
    else
      changeLandlordEntry(services, database, entry.db_id, {
        ...(!isPayout(entry) && moves && { due_date, paid_at: due_date }),
        ...(entry.description === before.description && { description }),
        ...(isPayout(entry) && {
          description: entry.description.replace(`: ${before.description}`, () => `: ${description}`),
        }),
      });
  }
}

/** The agency's fee from an invoice. Users may have corrected it in the landlord's account. */
export function feeFrom(invoice: StoredInvoice, share: InvoiceShare, entries: readonly StoredLandlordEntry[]): number {
  const own = entries.filter((entry) => isFee(entry) && entry.account === share.account);
  return own.length ? -sumMoney(own.map(({ value }) => value)) || 0 : feeOf(share, earnsDiscount(invoice));
}

/** True if the payout has been sent or paid. */
export const hasLeft = (entry: StoredLandlordEntry): boolean =>
  isPayout(entry) && (!!entry.operation_id || (entry.settled && entry.paid_at <= agencyDay()));

/**
 * Whether the landlords of a guaranteed rent keep their days at another due date: it only gives the tenant more time if a
 * part is paid, or if they have received the rent.
 */
export const keepsPayoutDays = (
  { guaranteed, payments }: Pick<StoredInvoice, 'guaranteed' | 'payments'>,
  entries: readonly StoredLandlordEntry[],
): boolean => guaranteed && (payments.length > 0 || entries.some(hasLeft));

/**
 * Removes the landlords' entries of an invoice. Payouts that were already made stay, so that the landlord owes them.
 */
export function dropEntries(services: Services, database: string, invoice: StoredInvoice): void {
  for (const entry of entriesOfInvoice(services, database, invoice.db_id))
    if (!entry.joined && !hasLeft(entry)) removeLandlordEntry(services, database, entry.db_id);
}

/** Unlinks debits that a user has linked to an invoice. The landlord still owes them when the invoice is removed. */
export function releaseEntries(services: Services, database: string, invoice: StoredInvoice): void {
  for (const entry of entriesOfInvoice(services, database, invoice.db_id))
    changeLandlordEntry(services, database, entry.db_id, {
      invoice_id: null,
      joined: false,
      deducted: undefined,
      canceled_invoice: String(invoice.db_id),
    });
}

/**
 * Links the debits of a canceled invoice to the one that bills the same rent instead, if its payouts can still deduct
 * them. Returns whether there are any.
 */
export function moveDebits(services: Services, database: string, from: StoredInvoice, to: StoredInvoice): boolean {
  const planned = entriesOfInvoice(services, database, to.db_id).filter((entry) => isPayout(entry) && !hasLeft(entry));
  const accounts = (to.status === 'paid' ? planned : to.shares).map(({ account }) => account);
  const debits = landlordEntries(services)
    .all(database, { account: accounts })
    .filter((entry) => entry.canceled_invoice === String(from.db_id) && !entry.invoice_id && !isPayout(entry));
  for (const { db_id } of debits) changeLandlordEntry(services, database, db_id, { ...linkTo(to), joined: true });
  return debits.length > 0;
}

const linkTo = ({ db_id, status, guaranteed: guaranteed_rental }: StoredInvoice): Partial<StoredLandlordEntry> => ({
  invoice_id: String(db_id),
  canceled_invoice: '',
  invoice_is_paid: status === 'paid',
  guaranteed_rental,
});

/**
 * Links the payouts of a canceled invoice to the one that bills the same rent instead, with the costs that they have settled.
 * Landlords who have received that one's payout too were paid twice, which the next copy makes up for.
 */
export function takeOverPayouts(services: Services, database: string, from: StoredInvoice, to: StoredInvoice): void {
  const own = entriesOfInvoice(services, database, to.db_id).filter((entry) => isPayout(entry) && hasLeft(entry));
  const others = to.shares.filter((share) => !own.some((entry) => entry.account === share.account));
  const payouts = landlordEntries(services)
    .all(database, { account: others.map(({ account }) => account), type: payoutTypes })
    .filter((entry) => entry.canceled_invoice === String(from.db_id));
  if (!payouts.length) return;
  for (const { db_id } of payouts) changeLandlordEntry(services, database, db_id, linkTo(to));
  const isTaken = ({ account }: SettledCost): boolean => payouts.some((entry) => entry.account === account);
  const { settled_costs = [] } = invoiceRecords(services).get(database, to.db_id)!;
  invoiceRecords(services).update(database, to.db_id, {
    settled_costs: from.settled_costs && [
      ...settled_costs.filter((one) => !isTaken(one)),
      ...from.settled_costs.filter(isTaken),
    ],
  });
}
