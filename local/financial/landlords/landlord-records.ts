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

/** Fields that are stored as the client knows them. */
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
  /** The key of the landlord account. */
  account: number;
  /** As the balance feels it: below zero for what the landlord pays and for what is paid out. */
  value: number;
  /** The day that the entry counts for, and the day on which it fell due where it had one. */
  paid_at: Day;
  due_date: Day | null;
  /** The money has moved, or nothing is left to wait for but the day. */
  settled: boolean;
  invoice_is_paid: boolean;
  /** Somebody has tied the entry to its invoice; the invoice didn't make it. */
  joined?: boolean;
  guaranteed_rental: boolean;
  invoice_onlending_split: boolean;
  nota_fiscal_key: string | null;
  /** The agency's accounts that pay and receive, and the payee's own. */
  debit: number | null;
  credit: number | null;
  payee: AccountChoice | null;
  contact: EntryContact | null;
  repeat_index: number | null;
  series: string;
  /** What the bank made of an onlending. */
  operation_id: string | null;
  status: string;
  simulated: boolean;
  /** The transaction in the agency's cash book that goes with it. */
  transaction: number | null;
  logs: string[];
  /** Of a payout: its landlord has been told that it was paid. */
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
    // Nobody is told of the payouts from before there were notices.
    told: (entry) => entry.told ?? true,
  },
  orders: [['account', 'day'], ['invoice'], ['series']],
});

/** Which entries stand in a list of an account: what is paid, what is to come, and what should have come. */
export function entriesWith(status: LandlordTransactionStatus, today: Day): Conditions[] {
  if (status === 'paid') return [{ settled: true, day: { to: today } }];
  const last = lastOverdueDate(today);
  if (status === 'overdue') return [{ settled: false, day: { to: last } }];
  return [
    { settled: true, day: { from: addDays(today, 1) } },
    { settled: false, day: { from: addDays(last, 1) } },
  ];
}

/** Stores an entry together with what it does to the landlord's balance. */
export function writeEntry(
  services: Pick<Services, 'db'>,
  database: string,
  entry: Omit<StoredLandlordEntry, keyof Stored> & Partial<Stored>,
): StoredLandlordEntry {
  const records = landlordEntries(services);
  const stored = entry.db_id ? records.update(database, entry.db_id, entry)! : records.insert(database, entry);
  const { db_id, account: holder, paid_at: day, value: amount, settled } = stored;
  ledgerOf(services).write(database, 'landlord', String(db_id), [{ holder, day, amount, settled }]);
  return stored;
}

export function eraseEntry(services: Pick<Services, 'db'>, database: string, id: number): void {
  ledgerOf(services).write(database, 'landlord', String(id), []);
  landlordEntries(services).remove(database, id);
}
