import type { Day } from '#core/dates/day';
import { toCents } from '#core/money/money';
import { editsOf } from '#core/utils/edited-over';
import { emptyEntry } from '#financial/financial-transaction';
import { entryKinds, isPayout } from '#financial/landlords/entry-kinds';
import { contactRecords } from '#local/contacts/contact-records';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import type { Stored } from '#local/store/collection';
import { type Booking, bookTransaction, changeTransaction, removeTransaction } from '../cash-book.ts';
import {
  eraseEntry,
  landlordAccounts,
  landlordEntries,
  type StoredLandlordAccount,
  type StoredLandlordEntry,
  waitsForInvoice,
  writeEntry,
} from './landlord-records.ts';
import { type Balance, ledgerOf } from '../ledger.ts';
import { dayOfSeries } from '../repeats.ts';
import { transactionRecords } from '../transaction-records.ts';

type Needs = Pick<Services, 'db'>;
type NewEntry = Omit<StoredLandlordEntry, keyof Stored | 'account'>;

/** The data of a new entry. The sign of its value follows from the type. */
export type EntryBooking = Partial<NewEntry> & Pick<NewEntry, 'transaction_type' | 'value'>;

/** The contact's landlord account. The first call creates it. */
export function landlordAccountOf(services: Needs, database: string, contactId: number): StoredLandlordAccount {
  return (
    knownLandlordAccount(services, database, contactId) ??
    landlordAccounts(services).insert(database, { contact_id: contactId, created_at: new Date().toISOString() })
  );
}

export function knownLandlordAccount(
  services: Needs,
  database: string,
  contactId: number,
): StoredLandlordAccount | undefined {
  return landlordAccounts(services).all(database, { contact: contactId })[0];
}

export function landlordBalance(services: Needs, database: string, account: number, day: Day = agencyDay()): Balance {
  return ledgerOf(services).balance(database, 'landlord', day, account);
}

/**
 * Stores an entry of a landlord account. If it names an account of the agency, it also creates a linked transaction in
 * the cash book.
 */
export function bookLandlordEntry(
  services: Needs,
  database: string,
  account: number,
  booking: EntryBooking,
): StoredLandlordEntry {
  const paid_at = booking.paid_at ?? booking.due_date ?? agencyDay();
  const entry: Omit<StoredLandlordEntry, keyof Stored> = {
    ...emptyEntry,
    property_address_complement: '',
    property_code: '',
    lease_item_index: null,
    lease_item_description: '',
    due_date: null,
    invoice_is_paid: false,
    guaranteed_rental: false,
    invoice_onlending_split: false,
    nota_fiscal_key: null,
    debit: null,
    credit: null,
    payee: null,
    series: '',
    operation_id: null,
    simulated: false,
    transaction: null,
    logs: [],
    told: false,
    created_at: new Date().toISOString(),
    ...booking,
    account,
    paid_at,
    settled: true,
    value: signed(booking.transaction_type, booking.value),
  };
  entry.settled = booking.settled ?? !waitsForInvoice(entry);
  return services.db.transaction(() => withTransaction(services, database, writeEntry(services, database, entry)));
}

/** Stores an entry and its later installments. Returns the first. */
export function bookLandlordSeries(
  services: Needs,
  database: string,
  account: number,
  booking: EntryBooking,
): StoredLandlordEntry {
  const total =
    booking.repeat_type === 'unique' || !booking.repeat_type
      ? 1
      : (booking.repeat_total ?? (booking.repeat_type === 'recurrent' ? 12 : 1));
  if (total < 2) return bookLandlordEntry(services, database, account, booking);
  const [series, from] = [crypto.randomUUID(), booking.paid_at ?? agencyDay()];
  const entries = Array.from({ length: total }, (_, i) => {
    const paid_at = dayOfSeries(from, booking.repeat_frequency ?? '', i);
    return bookLandlordEntry(services, database, account, { ...booking, paid_at, series, repeat_index: i + 1 });
  });
  return entries[0]!;
}

/** Changes the given fields, also in the linked transaction. */
export function changeLandlordEntry(
  services: Needs,
  database: string,
  id: number,
  changes: Partial<NewEntry>,
): StoredLandlordEntry {
  const before = landlordEntries(services).get(database, id) ?? refuse(404, 'Not found');
  const after = { ...before, ...changes };
  after.value = changes.value === undefined ? before.value : signed(after.transaction_type, changes.value);
  if (changes.settled === undefined && !before.transaction) after.settled = !waitsForInvoice(after);
  return services.db.transaction(() =>
    withTransaction(services, database, writeEntry(services, database, after), before),
  );
}

export function removeLandlordEntry(services: Needs, database: string, id: number): void {
  const entry = landlordEntries(services).get(database, id) ?? refuse(404, 'Not found');
  if (entry.transaction && transactionRecords(services).get(database, entry.transaction))
    removeTransaction(services, database, entry.transaction);
  else eraseEntry(services, database, id);
}

/** The entries that an invoice has created in landlord accounts. */
export function entriesOfInvoice(services: Needs, database: string, invoiceId: string | number): StoredLandlordEntry[] {
  return landlordEntries(services).all(database, { invoice: String(invoiceId) });
}

/**
 * Updates the invoice's entries after it was paid or reversed. They count from the day of payment, or wait again.
 * Guaranteed rent counts from its due date.
 */
export function settleInvoiceEntries(
  services: Needs,
  database: string,
  invoiceId: string | number,
  paidAt: Day | null,
): void {
  for (const entry of entriesOfInvoice(services, database, invoiceId)) {
    const due = entry.due_date ?? entry.paid_at;
    const late = entry.guaranteed_rental && paidAt !== null && paidAt > due;
    changeLandlordEntry(services, database, entry.db_id, {
      invoice_is_paid: paidAt !== null,
      ...(!entry.transaction && { paid_at: late ? due : (paidAt ?? due) }),
      // Keep the date of entries that a user has linked to the invoice, to restore it when the payment is reversed.
      ...(entry.joined && !entry.transaction && { due_date: paidAt && due }),
    });
  }
}

/** The value with its effect on the landlord's balance. */
function signed(type: StoredLandlordEntry['transaction_type'], value: number): number {
  const { effect } = entryKinds[type];
  if (effect === 'signed') return toCents(value);
  return toCents(effect === 'lowers' ? -Math.abs(value) : Math.abs(value));
}

/**
 * Creates, updates or deletes the linked transaction, and stores its payment state in the entry. `before` is the entry
 * before a change: what hasn't changed may differ in the cash book, such as the contact and the payment method.
 */
function withTransaction(
  services: Needs,
  database: string,
  entry: StoredLandlordEntry,
  before?: StoredLandlordEntry,
): StoredLandlordEntry {
  const { debit, credit, paid_at } = entry;
  const moves =
    entry.transaction_type === 'income'
      ? credit !== null
      : (entry.transaction_type === 'expense' || isPayout(entry)) && debit !== null;
  if (!moves) {
    if (!entry.transaction) return entry;
    // Remove the link first, or deleting the transaction would delete the entry too.
    changeTransaction(services, database, entry.transaction, { landlord: null });
    removeTransaction(services, database, entry.transaction);
    return writeEntry(services, database, { ...entry, transaction: null, settled: !waitsForInvoice(entry) });
  }
  // The agency pays for a repair on its day, even if the landlord's share of it waits for the rent.
  const due = paid_at <= agencyDay() && !(isPayout(entry) && waitsForInvoice(entry));
  const booking = bookingOf(services, database, entry);
  const known = entry.transaction && transactionRecords(services).get(database, entry.transaction);
  // An unpaid transaction stays unpaid, but a payment that the bank has refused is sent again.
  const paid = known ? known.paid || (!!known.status && due) : due;
  const payment = { status: '', paid, paid_at: paid ? paid_at : null };
  const changes = before ? editsOf(booking, bookingOf(services, database, before)) : booking;
  const transaction = known
    ? changeTransaction(services, database, known.db_id, { ...changes, ...payment })
    : bookTransaction(services, database, { ...booking, ...payment });
  const { operation_id, status, simulated } = transaction;
  return writeEntry(services, database, {
    ...entry,
    transaction: transaction.db_id,
    settled: transaction.paid && !waitsForInvoice(entry),
    operation_id,
    status,
    simulated,
  });
}

/** The transaction that moves the entry's money. */
function bookingOf(services: Needs, database: string, entry: StoredLandlordEntry): Booking {
  const { db_id, account, transaction_type } = entry;
  const [isIncome, onlending] = [transaction_type === 'income', isPayout(entry)];
  const owner = contactRecords(services).get(
    database,
    landlordAccounts(services).get(database, account)?.contact_id ?? 0,
  );
  const landlord = owner && { db_id: String(owner.db_id), type: owner.type, name: owner.name };
  return {
    transaction_type: isIncome ? 'income' : 'expense',
    value: Math.abs(entry.value),
    description: entry.description || (onlending ? entry.subcategory || 'Repasse ao proprietário' : ''),
    due_date: entry.paid_at,
    debit: isIncome ? null : entry.debit,
    credit: isIncome ? entry.credit : null,
    payee: entry.payee,
    payment_method: onlending ? (entry.pix_key || entry.qrcode ? 'Pix' : 'TED') : '',
    pix_key: entry.pix_key,
    pix_key_type: entry.pix_key_type,
    qrcode: entry.qrcode,
    contact: entry.contact ?? landlord ?? null,
    category: entry.category,
    subcategory: entry.subcategory,
    invoice_id: entry.invoice_id,
    lease: entry.lease,
    property_id: entry.property_id,
    property_address: entry.property_address,
    landlord: { account, entry: db_id },
  };
}
