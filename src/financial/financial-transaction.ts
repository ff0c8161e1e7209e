import type { Day } from '#core/dates/day';
import type { TransactionType } from '#core/user/user-rules';
import type { EntryAttachment } from './entry-attachments.service';
import type { AccountChoice } from './financial-account';
import type { RepeatFrequency, RepeatTypeEnum } from './financial-enums';

/** Who pays or is paid: a contact, a user of the agency, or a name that was typed and has no key. */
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

/** What every entry says of itself, in the cash book and in landlord accounts. */
export interface FinancialEntry {
  description: string;
  value: number;
  /** Set by the server where it works out the amount of an onlending; the amount can't be edited then. */
  onlending_total_value: number | null;
  paid_at: Day | null;
  due_date: Day | null;
  contact: EntryContact | null;
  /** The account that the money leaves. */
  account_debit: AccountChoice | null;
  /** The account that the money reaches: the agency's, or the payee's among a contact's bank data. */
  account_credit: AccountChoice | null;
  pix_key: string;
  pix_key_type: string;
  /** A copied Pix code, instead of a key. */
  qrcode: string;
  /** The names of the chosen category line. */
  category: string;
  subcategory: string;
  repeat_type: RepeatTypeEnum;
  repeat_frequency: RepeatFrequency | '';
  /** How many installments there are, and which of them this is. */
  repeat_total: number | null;
  repeat_index: number | null;
  attachments: EntryAttachment[];
  /** What happened to the entry: keys of texts, or plain texts. */
  custom_json: { logs: string[] };
  /** What the bank said when it refused the payment. */
  status: string;
  /** No bank was asked: its answer is only played. */
  simulated?: boolean;
  invoice_id: string | null;
  lease: { db_id: number; code: string } | null;
  property_id: string | null;
  property_address: string;
}

/** An entry of the agency's cash book. */
export interface FinancialTransaction extends FinancialEntry {
  /** Absent until the transaction has been created. */
  transaction_id?: string;
  transaction_type: TransactionType;
  /** The amount with its direction: below zero when money goes out. */
  total_value: number;
  due_date: Day;
  paid: boolean;
  payment_method: string;
  tags: string[];
  /** Set once the payment was sent to the bank. */
  operation_id: string | null;
  deal_key: string | null;
  /** What the transaction was made from, such as an analysis ("CFAnalysis"). */
  source: { type: string; id: string } | null;
  landlord_transaction_id: string | null;
  landlord_account_id: string | null;
  /** A line of a bank statement is linked to it. */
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

/** A new transaction, or a given one with every known field. */
export function fillFinancialTransaction(
  given: Partial<FinancialTransaction> & Pick<FinancialTransaction, 'transaction_type' | 'due_date'>,
): FinancialTransaction {
  return {
    ...emptyEntry,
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
    ...given,
  };
}

/** What a list of transactions is narrowed to. Absent keys and empty lists narrow nothing. */
export interface FinancialTransactionFilter {
  /** The days on which the transactions were paid or, while they aren't, fall due. */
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
  /** Beginnings of words of the description or of the contact's name. */
  search_text?: string;
  /** Only what no line of a bank statement is linked to, and money in or out alone. */
  filter_type?: 'conciliation';
  conciliation_type?: 'income' | 'expense';
  /** Leaves out the transfers that this account's statement has confirmed already. */
  conciliation_account_id?: string;
  order_by?: 'date' | 'due_date';
  order?: 'asc' | 'desc';
  /** As the last reply's `next_page` said. */
  page?: string;
}

/** What came in and went out, and what still is to. */
export interface FlowTotals {
  income: number;
  income_pending: number;
  expense: number;
  expense_pending: number;
}

/** The money at the end of a day: what there was, and what there is if all that was due has been paid. */
export interface DayBalance {
  date: Day;
  balance: number;
  predicted_balance: number;
}

export interface FinancialTransactionList {
  transactions: FinancialTransaction[];
  /** Empty when there are no further pages. */
  next_page: string;
  /** The kinds of transactions that the user may handle. */
  transaction_type_rule: TransactionType[];
  /** The first page also brings the sums, of all pages. */
  count?: number;
  totals?: FlowTotals;
  /** Of the chosen account or of all, whatever else the list is narrowed to: before the period, and each day that changes them. */
  previous_balance?: number;
  previous_predicted_balance?: number;
  balances?: DayBalance[];
}
