import type { Day } from '#core/dates/day';

/** A transaction that is linked to a statement line, or a candidate for it. */
export interface ConciliationTransactionItem {
  transaction_id: string;
  description: string;
  /** Negative when money went out. */
  value: number;
  due_date: Day;
  contact_name: string;
}

/** One line of a bank statement. */
export interface ConciliationTransaction {
  id: string;
  /** The bank's text. */
  description: string;
  value: number;
  paid_at: Day;
  /** Deleted lines are never linked. */
  status: '' | 'deleted';
  transactions: ConciliationTransactionItem[];
  /** Whether it is the last line of its day in the list. */
  last_item: boolean;
  /** Whether the server has linked the line automatically, so that the page doesn't do it again. */
  automatically_reconciled: boolean;
  /** True if the line comes from the local services' simulated bank. */
  simulated?: boolean;
  /** Sent with a save: the client's version of the statement, and its number of running saves. */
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

/** A month of a bank statement, with the balances according to bank and agency. */
export interface ConciliationList {
  /** Latest first. */
  items: ConciliationTransaction[];
  /** The bank's balances, earliest day first. */
  conciliations: BankDayBalance[];
  /** The balances according to the agency's transactions, latest day first. */
  financial_values: FinancialDayBalance[];
  /** The agency's balance before the month. */
  last_financial_balance: number;
  last_file_created_at: string | null;
  /** The last imported file, if its import can be undone. `unread` has the text of lines that couldn't be read. */
  last_file?: { id: string; lines: number; linked: number; last_day?: Day; unread?: string[] };
  /** Changes whenever the server's data change. */
  refresh_key: string;
  /** True while the server reads from the bank and the lists are incomplete. */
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
