import type { Day } from '#core/dates/day';
import { fill } from '#core/utils/fill';
import type { TransactionTypeEnum } from '../financial-enums';
import { emptyEntry, type FinancialEntry } from '../financial-transaction';

/** A landlord's account with the agency: rents received, deductions and payouts. */
export interface LandlordAccount {
  landlord_account_id: string;
  contact_id: string;
  contact_type: 'person' | 'organization';
  contact_name: string;
  contact_profile_image: string;
  balance: number;
  /** The balance without what scheduled payouts and due costs need. Missing in lists. */
  available?: number;
  /** Who gets what can be paid out today, according to the leases. */
  payees?: LandlordPayee[];
}

/** `contact` is null for the landlord. Without an account, the user chooses one. */
export interface LandlordPayee extends Pick<
  LandlordTransaction,
  'contact' | 'account_credit' | 'pix_key' | 'pix_key_type'
> {
  value: number;
}

/** The available amount when the user opened the payout. The server refuses the payout if it has changed. */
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
  /** For all accounts of the filter: the sum of all balances, of the positive and of the negative ones. */
  total_balance: number;
  total_credit_balance: number;
  total_debit_balance: number;
}

export interface EntryPart {
  description: string;
  value: number;
}

/** An entry of a landlord's account. In lists, values that reduce the balance are negative. */
export interface LandlordTransaction extends FinancialEntry {
  /** Missing for new entries. */
  landlord_transaction_id?: string;
  landlord_account_id: string | null;
  transaction_type: Exclude<TransactionTypeEnum, 'transference'>;
  property_address_complement: string;
  property_code: string;
  invoice_is_paid: boolean;
  /** Whether the landlord gets the rent even if the tenant hasn't paid. */
  guaranteed_rental: boolean;
  /** Set when the payout was sent to the bank, and when it was paid. */
  transaction_operation_id: string | null;
  transaction_paid: boolean;
  /** Whether the payout was split off the tenant's payment. */
  invoice_onlending_split: boolean;
  /** The matching transaction in the agency's cash book. */
  financial_transaction_id: string | null;
  /** The lease's item that created the entry. */
  lease_item_index: number | null;
  lease_item_description: string;
  nota_fiscal_key: string | null;
  /** The parts of the amount, if there are several. */
  parts?: EntryPart[];
}

/** Fills every known field. */
export function fillLandlordTransaction(
  given: Partial<LandlordTransaction> & Pick<LandlordTransaction, 'transaction_type'>,
): LandlordTransaction {
  return fill<LandlordTransaction>(
    {
      ...emptyEntry,
      transaction_type: given.transaction_type,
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
    },
    given,
  );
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
  /** Only sent with the paid entries. */
  has_invoice_overdue?: boolean;
}
