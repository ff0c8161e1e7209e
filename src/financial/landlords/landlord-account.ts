import type { Day } from '#core/dates/day';
import type { TransactionTypeEnum } from '../financial-enums';
import { emptyEntry, type FinancialEntry } from '../financial-transaction';

/** The running account of a landlord, from the rents received to what is paid out. */
export interface LandlordAccount {
  landlord_account_id: string;
  contact_id: string;
  contact_type: 'person' | 'organization';
  contact_name: string;
  contact_profile_image: string;
  balance: number;
  /** What is booked to be paid out, but hasn't left yet. Lists don't tell it. */
  scheduled_onlending?: number;
  /** How much of that the account can't cover when its day comes. */
  uncovered_onlending?: number;
}

/** What could be paid out when a payout was offered; it is refused when somebody else has changed that since. */
export interface PayoutCheck {
  available_before: number;
}

export interface LandlordAccountFilter {
  /** A key of `landlordSmartLists`. */
  smart_list?: string;
  contact_id?: string;
  contact_type?: string;
  page?: string;
}

export interface LandlordAccountList {
  accounts: LandlordAccount[];
  count: number;
  next_page: string;
  /** Of all accounts that fit the filter: their balances together, and those above and below zero. */
  total_balance: number;
  total_credit_balance: number;
  total_debit_balance: number;
}

export interface EntryPart {
  description: string;
  value: number;
}

/** One entry of a landlord account. In lists its value has a sign, as the balance feels it. */
export interface LandlordTransaction extends FinancialEntry {
  /** Absent until the entry has been created. */
  landlord_transaction_id?: string;
  landlord_account_id: string | null;
  transaction_type: Exclude<TransactionTypeEnum, 'transference'>;
  property_address_complement: string;
  property_code: string;
  invoice_is_paid: boolean;
  /** The landlord gets the rent whether the tenant has paid or not. */
  guaranteed_rental: boolean;
  /** Set once an onlending was sent to the bank, and once it was paid out. */
  transaction_operation_id: string | null;
  transaction_paid: boolean;
  /** The onlending was split from the tenant's payment. */
  invoice_onlending_split: boolean;
  /** The transaction in the agency's cash book that goes with the entry. */
  financial_transaction_id: string | null;
  /** The item of the lease that the entry comes from. */
  lease_item_index: number | null;
  lease_item_description: string;
  nota_fiscal_key: string | null;
  /** What the amount is made of, where it is more than one thing. */
  parts?: EntryPart[];
}

/** A new entry, or a given one with every known field. */
export function fillLandlordTransaction(
  given: Partial<LandlordTransaction> & Pick<LandlordTransaction, 'transaction_type'>,
): LandlordTransaction {
  return {
    ...emptyEntry,
    due_date: null,
    attachments: [],
    custom_json: { logs: [] },
    landlord_account_id: null,
    property_address_complement: '',
    property_code: '',
    invoice_is_paid: false,
    guaranteed_rental: false,
    transaction_operation_id: null,
    transaction_paid: false,
    invoice_onlending_split: false,
    financial_transaction_id: null,
    lease_item_index: null,
    lease_item_description: '',
    nota_fiscal_key: null,
    ...given,
  };
}

export type LandlordTransactionStatus = 'paid' | 'predicted' | 'overdue';

export interface LandlordTransactionFilter {
  status?: LandlordTransactionStatus;
  property_id?: string | null;
  start_at?: Day | null;
  end_at?: Day | null;
  page?: string;
}

export interface LandlordTransactionDayGroup {
  date: Day;
  /** The account's balance at the end of the day. */
  balance: number;
  transactions: LandlordTransaction[];
}

export interface LandlordTransactionList {
  transactions: LandlordTransactionDayGroup[];
  next_page: string;
  /** Comes with the paid entries. */
  has_invoice_overdue?: boolean;
}
