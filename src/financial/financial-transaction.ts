import type { Day } from '#core/dates/day';
import type { TransactionType } from '#core/user/user-rules';
import { fill } from '#core/utils/fill';
import type { EntryAttachment } from './entry-attachments.service';
import type { AccountChoice } from './financial-account';
import type { RepeatFrequency, RepeatTypeEnum } from './financial-enums';

/** The payer or payee: a contact, a user of the agency, or a typed name without a key. */
export interface EntryContact {
  db_id?: string;
  type?: string;
  name: string;
  fullname?: string;
  profile_image_url?: string | null;
  contact_id?: string;
  contact_type?: string;
  email?: string;
}

/** Fields that the cash book's and the landlord accounts' entries share. */
export interface FinancialEntry {
  description: string;
  value: number;
  /** Set if the server has calculated the amount of a payout, which can't be edited then. */
  onlending_total_value: number | null;
  paid_at: Day | null;
  due_date: Day | null;
  contact: EntryContact | null;
  /** The account that is debited. */
  account_debit: AccountChoice | null;
  /** The account that is credited: the agency's, or one of the payee's bank accounts. */
  account_credit: AccountChoice | null;
  pix_key: string;
  pix_key_type: string;
  /** A copied Pix code, instead of a key. */
  qrcode: string;
  /** The names of the chosen category and subcategory. */
  category: string;
  subcategory: string;
  repeat_type: RepeatTypeEnum;
  repeat_frequency: RepeatFrequency | '';
  /** The number of installments, and which one this is. */
  repeat_total: number | null;
  repeat_index: number | null;
  attachments: EntryAttachment[];
  /** The log: translation keys or plain texts. */
  custom_json: { logs: string[] };
  /** The bank's reason for refusing the payment. */
  status: string;
  /** True if the local services only simulate the bank. */
  simulated?: boolean;
  invoice_id: string | null;
  lease: { db_id: number; code: string } | null;
  property_id: string | null;
  property_address: string;
}

/** A transaction in the agency's cash book. */
export interface FinancialTransaction extends FinancialEntry {
  /** Missing for new transactions. */
  transaction_id?: string;
  transaction_type: TransactionType;
  /** The amount with its sign: negative when money goes out. */
  total_value: number;
  due_date: Day;
  paid: boolean;
  payment_method: string;
  tags: string[];
  /** Set when the payment was sent to the bank. */
  operation_id: string | null;
  deal_key: string | null;
  /** The record that created the transaction, for example an analysis ("CFAnalysis"). */
  source: { type: string; id: string } | null;
  landlord_transaction_id: string | null;
  landlord_account_id: string | null;
  /** Whether a line of a bank statement is linked to it. */
  conciliated: boolean;
  created_at?: string;
}

export const emptyEntry: Omit<FinancialEntry, 'due_date' | 'attachments' | 'custom_json'> = {
  description: '',
  value: 0,
  onlending_total_value: null,
  paid_at: null,
  contact: null,
  account_debit: null,
  account_credit: null,
  pix_key: '',
  pix_key_type: '',
  qrcode: '',
  category: '',
  subcategory: '',
  repeat_type: 'unique',
  repeat_frequency: '',
  repeat_total: null,
  repeat_index: null,
  status: '',
  invoice_id: null,
  lease: null,
  property_id: null,
  property_address: '',
};

/** Fills every known field. */
export function fillFinancialTransaction(
  given: Partial<FinancialTransaction> & Pick<FinancialTransaction, 'transaction_type' | 'due_date'>,
): FinancialTransaction {
  const { transaction_type, due_date } = given;
  return fill<FinancialTransaction>(
    {
      ...emptyEntry,
      transaction_type,
      due_date,
      attachments: [],
      custom_json: { logs: [] },
      total_value: 0,
      paid: false,
      payment_method: '',
      tags: [],
      operation_id: null,
      deal_key: null,
      source: null,
      landlord_transaction_id: null,
      landlord_account_id: null,
      conciliated: false,
    },
    given,
  );
}

/** The filter of a list of transactions. Missing fields and empty lists don't filter. */
export interface FinancialTransactionFilter {
  /** The days of payment, or the due dates of unpaid transactions. */
  start_at?: Day;
  end_at?: Day;
  account_id?: string;
  transaction_type?: TransactionType;
  repeat_type?: RepeatTypeEnum;
  status?: 'paid' | 'pending' | 'overdue';
  /** Names of categories and of subcategories. */
  category?: readonly string[];
  subcategory?: readonly string[];
  tags?: readonly string[];
  payment_method?: readonly string[];
  contact_id?: string;
  contact_type?: string;
  /** Searches beginnings of words in the description and the contact's name. */
  search_text?: string;
  /** Only transactions without a statement line, and only incoming or outgoing money. */
  filter_type?: 'conciliation';
  conciliation_type?: 'income' | 'expense';
  /** Leaves out transfers that are already linked to this account's statement. */
  conciliation_account_id?: string;
  order_by?: 'date' | 'due_date';
  order?: 'asc' | 'desc';
  /** The `next_page` of the last reply. */
  page?: string;
}

/** Income and expenses, paid and pending. */
export interface FlowTotals {
  income: number;
  income_pending: number;
  expense: number;
  expense_pending: number;
}

/** The balance at the end of a day. `predicted_balance` assumes that everything due has been paid. */
export interface DayBalance {
  date: Day;
  balance: number;
  predicted_balance: number;
}

export interface FinancialTransactionList {
  transactions: FinancialTransaction[];
  /** Empty when there are no further pages. */
  next_page: string;
  /** The transaction types that the user may see. */
  transaction_type_rule: TransactionType[];
  /** The count and sums of all pages, only sent with the first one. */
  count?: number;
  totals?: FlowTotals;
  /**
   * Balances of the chosen account or of all accounts, ignoring other filters: before the period, and on each day with
   * a change.
   */
  previous_balance?: number;
  previous_predicted_balance?: number;
  balances?: DayBalance[];
}
