import type { Day } from '#core/dates/day';
import type { TransactionType } from '#core/user/user-rules';
import type { AccountChoice } from '#financial/financial-account';
import type { EntryContact, FinancialTransaction } from '#financial/financial-transaction';
import { dayOfTransaction } from '#financial/transaction-status';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import { ledgerOf } from './ledger.ts';

/** Fields that are stored as clients send them. */
export const plainFields = [
  'description',
  'payment_method',
  'pix_key',
  'pix_key_type',
  'qrcode',
  'category',
  'subcategory',
  'tags',
  'repeat_type',
  'repeat_frequency',
  'repeat_total',
  'invoice_id',
  'lease',
  'property_id',
  'property_address',
  'deal_key',
  'source',
  'onlending_total_value',
] as const satisfies (keyof FinancialTransaction)[];

export interface StoredTransaction extends Stored, Pick<FinancialTransaction, (typeof plainFields)[number]> {
  transaction_type: TransactionType;
  /** The type determines the direction. A negative value reverses it, for example for a refund. */
  value: number;
  paid: boolean;
  paid_at: Day | null;
  due_date: Day;
  /** The agency's accounts that are debited and credited. */
  debit: number | null;
  credit: number | null;
  /** The payee's account, if it isn't the agency's. */
  payee: AccountChoice | null;
  contact: EntryContact | null;
  /** The position in the series, from 1. */
  repeat_index: number | null;
  series: string;
  /** Only set in the last existing repetition of an endless series: the date from which the series is calculated. */
  goes_on: { from: Day; index: number } | null;
  /** The bar code of a bill that a linked bank pays on its due date. */
  bar_code?: string;
  operation_id: string | null;
  status: string;
  /** True if the bank's answer was simulated. */
  simulated: boolean;
  /** The key of the deal's commission that it pays; 0 for the agency's own share. */
  commission?: number;
  /** The linked entry in a landlord account. */
  landlord: { account: number; entry: number } | null;
  /** The linked lines of bank statements: one, or for a transfer one in each account. */
  lines: number[];
  /** The statement lines from which it was unlinked; see `mayBePaid`. True if only users may pay it. */
  unlinked?: boolean | { account: number; key: string }[];
  /** The transaction of which this is the rest that a statement line hasn't paid. */
  part_of?: number;
  logs: string[];
  created_by: string;
  created_at: string;
}

/** Whether the transaction is unpaid and unknown to the bank. */
export const isOpen = ({ paid, lines, operation_id }: StoredTransaction): boolean =>
  !paid && !lines.length && !operation_id;

export const contactKey = (type: string | undefined, id: string | number | undefined): string =>
  `${type ?? ''}:${id ?? ''}`;

export const transactionRecords = openOnce<StoredTransaction>({
  name: 'financial_transaction',
  columns: {
    day: dayOfTransaction,
    due_date: (transaction) => transaction.due_date,
    paid: (transaction) => transaction.paid,
    type: (transaction) => transaction.transaction_type,
    /** The absolute amount, for searches. */
    cents: (transaction) => Math.round(Math.abs(transaction.value) * 100),
    value: (transaction) => transaction.value,
    debit: (transaction) => transaction.debit,
    credit: (transaction) => transaction.credit,
    accounts: ({ debit, credit }) => [debit, credit].filter((account) => account !== null).map(String),
    contact: ({ contact }) => (contact?.db_id ? contactKey(contact.type, contact.db_id) : ''),
    category: (transaction) => transaction.category,
    subcategory: (transaction) => transaction.subcategory,
    tags: (transaction) => transaction.tags,
    method: (transaction) => transaction.payment_method,
    repeat: (transaction) => transaction.repeat_type,
    series: (transaction) => transaction.series,
    goes_on: (transaction) => transaction.goes_on !== null,
    /** Transfers have a line in the statements of both accounts. */
    conciliated: ({ lines, debit, credit }) => lines.length >= (debit !== null && credit !== null ? 2 : 1),
    invoice: (transaction) => transaction.invoice_id ?? '',
    deal: (transaction) => transaction.deal_key ?? '',
    part_of: (transaction) => transaction.part_of,
  },
  orders: [['day'], ['due_date'], ['cents'], ['series'], ['goes_on'], ['invoice'], ['deal'], ['part_of']],
  words: ({ description, contact, code }) => [description, contact?.name, code],
});

/** The effect on each account involved. */
export function effectsOf({
  transaction_type,
  value,
  debit,
  credit,
}: Pick<StoredTransaction, 'transaction_type' | 'value' | 'debit' | 'credit'>): {
  holder: number;
  amount: number;
}[] {
  const effects = [];
  if (debit !== null && transaction_type !== 'income') effects.push({ holder: debit, amount: -value });
  if (credit !== null && transaction_type !== 'expense') effects.push({ holder: credit, amount: value });
  return effects;
}

/** The signed amount: negative when money goes out. For a transfer it depends on the given account. */
export function signedValue(
  transaction: Pick<StoredTransaction, 'transaction_type' | 'value' | 'debit' | 'credit'>,
  account?: number,
): number {
  const here = effectsOf(transaction).find((effect) => effect.holder === account);
  if (here) return here.amount;
  const goesOut =
    transaction.transaction_type === 'expense' ||
    (transaction.transaction_type === 'transference' && transaction.credit === null);
  return goesOut ? -transaction.value : transaction.value;
}

/** Stores a transaction and its movements in the ledger. */
export function writeTransaction(
  services: Pick<Services, 'db'>,
  database: string,
  transaction: Omit<StoredTransaction, keyof Stored> & Partial<Stored>,
): StoredTransaction {
  const records = transactionRecords(services);
  const stored = transaction.db_id
    ? records.update(database, transaction.db_id, transaction)!
    : records.insert(database, transaction);
  const [day, settled] = [dayOfTransaction(stored), stored.paid];
  ledgerOf(services).write(
    database,
    'account',
    String(stored.db_id),
    effectsOf(stored).map((effect) => ({ ...effect, day, settled })),
  );
  return stored;
}
