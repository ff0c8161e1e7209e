import { addDays, type Day } from '#core/dates/day';
import type { AccountChoice } from '#financial/financial-account';
import type { EntryContact } from '#financial/financial-transaction';
import type { LandlordTransaction, LandlordTransactionStatus } from '#financial/landlords/landlord-account';
import { lastOverdueDate } from '#invoices/invoice-amounts';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import type { Conditions } from '#local/store/conditions';
import { openOnce } from '#local/store/open-once';
import { ledgerOf } from '../ledger.ts';

export interface StoredLandlordAccount extends Stored {
  contact_id: number;
  created_at: string;
}

/** Fields that are stored as clients send them. */
export const plainEntryFields = [
  'transaction_type',
  'description',
  'onlending_total_value',
  'pix_key',
  'pix_key_type',
  'qrcode',
  'category',
  'subcategory',
  'repeat_type',
  'repeat_frequency',
  'repeat_total',
  'invoice_id',
  'lease',
  'property_id',
  'property_address',
  'property_address_complement',
  'property_code',
  'lease_item_index',
  'lease_item_description',
  'parts',
] as const satisfies (keyof LandlordTransaction)[];

export interface StoredLandlordEntry extends Stored, Pick<LandlordTransaction, (typeof plainEntryFields)[number]> {
  /** The landlord account's key. */
  account: number;
  /** Negative for costs of the landlord and for payouts. */
  value: number;
  /** The day from which the entry counts, and its original due date, if any. */
  paid_at: Day;
  due_date: Day | null;
  /** Whether the entry counts from its day on: its money has moved, or it waits for nothing else. */
  settled: boolean;
  /** When it was settled, which may be after its day. Missing in older records. */
  settled_at?: string | undefined;
  invoice_is_paid: boolean;
  /** True if a user has linked the entry to the invoice; false if the invoice has created it. */
  joined?: boolean;
  /** How a linked debit has changed the planned payouts. Missing if they were booked after it. */
  deducted?: number | undefined;
  guaranteed_rental: boolean;
  /** The key of the canceled invoice that a payout has paid, or from whose payout a debit was to be deducted. */
  canceled_invoice?: string;
  invoice_onlending_split: boolean;
  nota_fiscal_key: string | null;
  /** The agency's accounts that are debited and credited, and the payee's account. */
  debit: number | null;
  credit: number | null;
  payee: AccountChoice | null;
  contact: EntryContact | null;
  repeat_index: number | null;
  series: string;
  /** The bank's answer to a payout. */
  operation_id: string | null;
  status: string;
  simulated: boolean;
  /** The linked transaction in the agency's cash book. */
  transaction: number | null;
  logs: string[];
  /** Payouts only: whether the landlord was notified of the payment. */
  told?: boolean;
  created_at: string;
}

export const landlordAccounts = openOnce<StoredLandlordAccount>({
  name: 'landlord_account',
  columns: { contact: (account) => account.contact_id },
  orders: [['contact']],
});

export const landlordEntries = openOnce<StoredLandlordEntry>({
  name: 'landlord_entry',
  columns: {
    account: (entry) => entry.account,
    day: (entry) => entry.paid_at,
    settled: (entry) => entry.settled,
    type: (entry) => entry.transaction_type,
    property: (entry) => entry.property_id ?? '',
    invoice: (entry) => entry.invoice_id ?? '',
    series: (entry) => entry.series,
    category: (entry) => entry.category,
    subcategory: (entry) => entry.subcategory,
    // Don't notify landlords of payouts that are older than this feature.
    told: (entry) => entry.told ?? true,
  },
  orders: [['account', 'day'], ['invoice'], ['series']],
});

/** Unpaid rent doesn't belong to the landlord yet, unless it is guaranteed. Costs linked to it wait for it, too. */
export function waitsForInvoice({
  invoice_id,
  invoice_is_paid,
  guaranteed_rental,
}: Pick<StoredLandlordEntry, 'invoice_id' | 'invoice_is_paid' | 'guaranteed_rental'>): boolean {
  return !!invoice_id && !invoice_is_paid && !guaranteed_rental;
}

/** The conditions for an account's lists of paid, expected and overdue entries. */
export function entriesWith(status: LandlordTransactionStatus, today: Day): Conditions[] {
  if (status === 'paid') return [{ settled: true, day: { to: today } }];
  const last = lastOverdueDate(today);
  if (status === 'overdue') return [{ settled: false, day: { to: last } }];
  return [
    { settled: true, day: { from: addDays(today, 1) } },
    { settled: false, day: { from: addDays(last, 1) } },
  ];
}

/** Stores an entry and its effect on the landlord's balance. */
export function writeEntry(
  services: Pick<Services, 'db'>,
  database: string,
  given: Omit<StoredLandlordEntry, keyof Stored> & Partial<Stored>,
): StoredLandlordEntry {
  const records = landlordEntries(services);
  const entry = { ...given, settled_at: given.settled ? (given.settled_at ?? new Date().toISOString()) : undefined };
  const stored = entry.db_id ? records.update(database, entry.db_id, entry)! : records.insert(database, entry);
  const { db_id, account: holder, paid_at: day, value: amount, settled } = stored;
  ledgerOf(services).write(database, 'landlord', String(db_id), [{ holder, day, amount, settled }]);
  return stored;
}

/** Copies an entry for another transaction, which then decides on its amount and day. Returns the copy's key. */
export function copyEntry(services: Pick<Services, 'db'>, database: string, id: number, transaction: number): number {
  const { db_id: _id, code: _code, ...entry } = landlordEntries(services).get(database, id)!;
  const alone = {
    repeat_type: 'unique',
    repeat_frequency: '',
    repeat_total: null,
    repeat_index: null,
    series: '',
  } as const;
  return writeEntry(services, database, { ...entry, ...alone, settled: false, transaction }).db_id;
}

export function eraseEntry(services: Pick<Services, 'db'>, database: string, id: number): void {
  ledgerOf(services).write(database, 'landlord', String(id), []);
  landlordEntries(services).remove(database, id);
}
