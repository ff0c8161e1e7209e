import type { Day } from '#core/dates/day';

/** An agency transaction that is linked to a line of a bank statement, or proposed for it. */
export interface ConciliationTransactionItem {
  transaction_id: string;
  description: string;
  /** Below zero when money went out. */
  value: number;
  due_date: Day;
  contact_name: string;
}

/** One line of a bank statement. */
export interface ConciliationTransaction {
  id: string;
  /** In the bank's words. */
  description: string;
  value: number;
  paid_at: Day;
  /** "deleted" lines are never matched. */
  status: '' | 'deleted';
  transactions: ConciliationTransactionItem[];
  /** The last line of its day, as lists show them. */
  last_item: boolean;
  /** The screen doesn't link the line by itself. */
  automatically_reconciled: boolean;
  /** No bank sent it: it is only played. */
  simulated?: boolean;
  /** Sent with a save: the key that the client holds and how many saves are on their way. */
  refresh_key?: string;
  conciliation_transactions_updating?: number;
}

export interface BankDayBalance {
  conciliation_paid_at: Day;
  conciliation_balance: number;
}

interface FinancialDayBalance {
  financial_paid_at: Day;
  financial_balance: number;
}

/** A month of an account's bank statement beside the agency's own book. */
export interface ConciliationList {
  /** The latest first. */
  items: ConciliationTransaction[];
  /** What the bank says the account held, the earliest day first. */
  conciliations: BankDayBalance[];
  /** What the agency's transactions say, the latest day first. */
  financial_values: FinancialDayBalance[];
  /** The same, before the month. */
  last_financial_balance: number;
  last_file_created_at: string | null;
  /** Another key means that the server's data have changed. */
  refresh_key: string;
  /** The server still fetches lines from the bank, and the lists aren't final. */
  getting_more_transactions: boolean;
  next_page: number | null;
}

export interface ConciliationQuery {
  page?: number | null;
  getting_more_transactions?: boolean;
  reload?: boolean;
  pjbank_account?: boolean;
  get_financial_values?: boolean;
  month?: number;
  year?: number;
}

export interface ImportedStatement {
  /** How many lines were new. */
  count: number;
  last_day?: Day;
  /** The lines that couldn't be read, in the bank's words. */
  unread?: string[];
}
