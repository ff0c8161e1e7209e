import { readDay } from '#core/dates/day';
import { differ } from '#core/utils/differ';
import { isPayout, payoutTypes } from '#financial/landlords/entry-kinds';
import type { EntryPart } from '#financial/landlords/landlord-account';
import { sumMoney } from '#core/money/money';
import { isDiscount, rentItemOf, sumsOfItems } from '#invoices/invoice';
import { owedOn } from '#invoices/invoice-amounts';
import { contactRecords, taxNumberOf } from '#local/contacts/contact-records';
import { agencyDay } from '#local/settings/agency-day';
import { financialAccounts, usualAccount } from '#local/financial/account-records';
import { bookTransaction, removeTransaction, transactionsOfInvoice } from '#local/financial/cash-book';
import {
  bookLandlordEntry,
  changeLandlordEntry,
  entriesOfInvoice,
  removeLandlordEntry,
} from '#local/financial/landlords/landlord-book';
import { landlordEntries, type StoredLandlordEntry } from '#local/financial/landlords/landlord-records';
import { type StoredTransaction, transactionRecords } from '#local/financial/transaction-records';
import { propertyRecords } from '#local/properties/property-records';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { agencyParameters, sayFor } from '#local/settings/parameters';
import { registerSlip } from './bank-slips.ts';
import { categoryFor } from './category-for.ts';
import { incomeOf, invoiceRecords, type InvoiceShare, type StoredInvoice } from './invoice-records.ts';
import { concernsLandlords, isManaged } from '#leases/item-kinds';
import { isWithholding } from '#leases/lease-item';
import { partsOfItem } from '#local/leases/billing/landlord-shares';
import { landlordsIn } from './invoice-shares.ts';

type NewInvoice = Omit<StoredInvoice, keyof Stored>;

/** The fields of a new invoice. Others have defaults, and the sums are calculated from the items. */
export type InvoiceInput = Partial<NewInvoice> & Pick<NewInvoice, 'items' | 'due_date' | 'payer'>;

export const documentOf = (services: Pick<Services, 'db'>, database: string, contact: number | null): string => {
  const known = contact && contactRecords(services).get(database, contact);
  return known ? taxNumberOf(known) : '';
};

/** Stores a new invoice, registers its bank slip, and books the landlords' shares. */
export function addInvoice(
  services: Services,
  database: string,
  draft: InvoiceInput,
  today = agencyDay(),
): StoredInvoice {
  const whole: NewInvoice = {
    status: 'pending',
    description: draft.items[0]?.description ?? '',
    start_at: null,
    end_at: null,
    paid_at: null,
    ...sumsOfItems(draft.items),
    fine_percent: 0,
    interest_percent: 0,
    lease: null,
    contract: null,
    property_id: null,
    payer_name: (draft.payer && contactRecords(services).get(database, draft.payer)?.name) || '',
    receipt_method: 'bank_slip',
    payment_method: '',
    payments: [],
    bank_slip: null,
    category: '',
    subcategory: '',
    bail_invoice: false,
    anticipate_invoice: false,
    include_in_dimob: false,
    nota_fiscal: false,
    nota_fiscal_key: null,
    send_by_email: true,
    send_by_whatsapp: false,
    sent_at: null,
    interest_value: 0,
    shares: [],
    payees: [],
    guaranteed: false,
    created_by: '',
    created_at: new Date().toISOString(),
    ...draft,
  };
  return services.db.transaction(() => {
    const stored = invoiceRecords(services).insert(database, whole);
    const invoice = withSlip(services, database, stored, today);
    bookShares(services, database, invoice);
    return invoice;
  });
}

/** The account for rents and contracts: the digital account, if the agency has one. */
export function receivingAccount(services: Pick<Services, 'db'>, database: string): number | null {
  const accounts = financialAccounts(services).all(database, { active: true }, ['name']);
  return (
    (accounts.find((account) => account.account_type === 'digital_account') ?? usualAccount(services, database))
      ?.db_id ?? null
  );
}

/** True if discounts cover the whole amount. */
export const isFree = (invoice: Pick<StoredInvoice, 'original_value' | 'discount'>): boolean =>
  invoice.original_value <= invoice.discount;

/** Registers a bank slip if the payer pays by one. The bank subtracts the discount itself. */
export function withSlip(
  services: Services,
  database: string,
  invoice: StoredInvoice,
  today = agencyDay(),
  due = invoice.due_date,
): StoredInvoice {
  const { real_estate_data: agency } = agencyParameters(services, database);
  const { code, payer, receipt_method } = invoice;
  const value = owedOn(invoice, due);
  const names = { agency: agency?.trade_mark ?? '', city: agency?.city ?? '' };
  const bank_slip =
    receipt_method === 'bank_slip' && !isFree(invoice) && value > 0
      ? registerSlip({ code, ...names, document: documentOf(services, database, payer), value, due, today })
      : null;
  return invoiceRecords(services).update(database, invoice.db_id, { bank_slip })!;
}

/** Replaces a bank slip that no longer fits. If the invoice is overdue, the new slip is due today. */
export function renewSlip(services: Services, database: string, invoice: StoredInvoice): StoredInvoice {
  const today = agencyDay();
  return withSlip(services, database, invoice, today, invoice.due_date < today ? today : invoice.due_date);
}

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
function bookShares(services: Services, database: string, invoice: StoredInvoice): void {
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
    // The income is negative if the landlord's costs are higher than the rent.
    if (income)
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

const linkTo = ({ db_id, status }: StoredInvoice): Partial<StoredLandlordEntry> => ({
  invoice_id: String(db_id),
  canceled_invoice: '',
  invoice_is_paid: status === 'paid',
});

/**
 * Links the payouts of a canceled invoice to the one that bills the same rent instead. Landlords who have received that
 * one's payout too were paid twice, which the next copy makes up for.
 */
export function movePayouts(services: Services, database: string, from: StoredInvoice, to: StoredInvoice): void {
  const own = entriesOfInvoice(services, database, to.db_id).filter((entry) => isPayout(entry) && hasLeft(entry));
  for (const { account } of to.shares.filter((share) => !own.some((entry) => entry.account === share.account)))
    for (const entry of landlordEntries(services).all(database, { account, type: payoutTypes }))
      if (entry.canceled_invoice === String(from.db_id))
        changeLandlordEntry(services, database, entry.db_id, linkTo(to));
}

/**
 * Adds expenses to the cash book for the bills that the agency pays with the tenant's money. Leaves out those that it
 * has already paid.
 */
export function bookManagedBills(services: Services, database: string, invoice: StoredInvoice): void {
  const debit = receivingAccount(services, database);
  // Agencies without an account can bill rents too.
  if (debit === null) return;
  const place = placeOf(services, database, invoice.property_id);
  const chosen = agencyParameters(services, database).rental?.categories?.['managed_expenses'];
  const named = categoryFor(
    services,
    database,
    'expense',
    'Administração de terceiros',
    'Despesas administradas',
    chosen,
  );
  const paid = new Set(paidBills(services, database, invoice, invoice.items).values());
  for (const item of invoice.items) {
    const { value, description, contact, bar_code, autopay_on_due_date } = item;
    if (!isManaged(item) || value <= 0 || paid.has(item)) continue;
    const { property_id, property_address } = place;
    bookTransaction(services, database, {
      transaction_type: 'expense',
      value,
      description,
      ...named,
      property_id,
      property_address,
      lease: invoice.lease,
      invoice_id: String(invoice.db_id),
      contact: contact ?? null,
      payment_method: bar_code ? 'Boleto' : '',
      ...(autopay_on_due_date && bar_code && { bar_code }),
      due_date: readDay(item.due_date) ?? invoice.due_date,
      debit,
      created_by: invoice.created_by,
      created_at: invoice.created_at,
    });
  }
}

const openBills = (services: Services, database: string, { db_id }: StoredInvoice): StoredTransaction[] =>
  transactionsOfInvoice(services, database, db_id).filter(
    (bill) => bill.transaction_type === 'expense' && !bill.paid && !bill.landlord,
  );

export function dropBills(services: Services, database: string, invoice: StoredInvoice): void {
  for (const bill of openBills(services, database, invoice)) removeTransaction(services, database, bill.db_id);
}

/** The places of the items whose bills the agency has paid. */
export const placesOfPaidBills = (
  services: Pick<Services, 'db'>,
  database: string,
  invoice: StoredInvoice,
): number[] =>
  invoice.items.some(isManaged)
    ? [...paidBills(services, database, invoice, invoice.items).values()].map((item) => invoice.items.indexOf(item))
    : [];

/** The bills of an invoice that the agency has paid, each with the item that charges it. */
export function paidBills(
  services: Pick<Services, 'db'>,
  database: string,
  { db_id }: StoredInvoice,
  items: StoredInvoice['items'],
): Map<StoredTransaction, StoredInvoice['items'][number]> {
  const open = items.filter(isManaged);
  const paid = transactionsOfInvoice(services, database, db_id).filter(
    (bill) => bill.transaction_type === 'expense' && bill.paid && !bill.landlord,
  );
  return new Map(
    paid.flatMap((bill) => {
      const alike = open.filter((item) => item.description === bill.description);
      const item = alike.find(({ value }) => value === bill.value) ?? alike[0];
      return item ? [[bill, open.splice(open.indexOf(item), 1)[0]!]] : [];
    }),
  );
}

/** Moves the bills that were paid for one invoice to another that charges them instead. Returns whether there are any. */
export function movePaidBills(services: Services, database: string, from: StoredInvoice, to: StoredInvoice): boolean {
  const settled = new Set(paidBills(services, database, to, to.items).values());
  const open = to.items.filter((item) => !settled.has(item));
  const bills = [...paidBills(services, database, from, open).keys()];
  for (const { db_id } of bills) transactionRecords(services).update(database, db_id, { invoice_id: String(to.db_id) });
  return bills.length > 0;
}
