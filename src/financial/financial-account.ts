import type { Day } from '#core/dates/day';
import type { Bank } from './banks.service';
import type { FinancialAccountTypeEnum } from './financial-enums';

/** An account of the agency: a bank account, a cash box or similar. */
export interface FinancialAccount {
  /** Missing for new accounts. */
  db_id?: string;
  name: string;
  account_type: FinancialAccountTypeEnum;
  bank: Bank | null;
  /** The bank's branch (agência). */
  agency: string;
  account_number: string;
  /** The opening balance, which may be negative. */
  initial_value: number;
  start_at: Day | null;
  description: string;
  favorite: boolean;
  /** Whether it is the agency's default account. Only the server sets this. */
  default: boolean;
  active: boolean;
  /** Whether a bank is linked, from which the server reads statements and through which it sends payments. */
  has_integration: boolean;
  created_at?: string;
  /** The present balance. Only sent to the accounts page. */
  balance?: number;
}

/** An account as stored in entries. */
export type AccountChoice = Partial<Pick<FinancialAccount, 'db_id'>> & Pick<FinancialAccount, 'name'>;

/** The reply for the accounts page. */
export interface FinancialAccountList {
  /** The sum of all accounts. */
  total_balance: number;
  accounts: FinancialAccount[];
}

/** The reply for account pickers. */
export interface FinancialAccountChoices {
  accounts: FinancialAccount[];
  /** Accounts for new entries. */
  active_accounts: FinancialAccount[];
}

export function fillFinancialAccount(given: Partial<FinancialAccount> = {}): FinancialAccount {
  return {
    name: '',
    account_type: 'checking_account',
    bank: null,
    agency: '',
    account_number: '',
    initial_value: 0,
    start_at: null,
    description: '',
    favorite: false,
    default: false,
    active: true,
    has_integration: false,
    ...given,
  };
}

/** The preselected account of new entries: the favorite, else the default, else the first. */
export function preferredAccount<T extends Pick<FinancialAccount, 'favorite' | 'default'>>(
  active: readonly T[],
): T | undefined {
  return active.find((account) => account.favorite) ?? active.find((account) => account.default) ?? active[0];
}

/**
 * The account for invoices and payouts: one with a linked bank, else the favorite or oldest digital one, else the
 * preferred one.
 */
export function invoiceAccount<T extends Omit<FinancialAccount, 'db_id'>>(active: readonly T[]): T | undefined {
  const digital = active
    .filter((account) => account.account_type === 'digital_account')
    .toSorted((one, other) => (one.created_at ?? '').localeCompare(other.created_at ?? ''));
  return (
    active.find((account) => account.has_integration) ??
    digital.find((account) => account.favorite) ??
    digital[0] ??
    preferredAccount(active)
  );
}

/** Bank, branch and number in one line: "Itaú · 0412 / 38271-5". */
export function bankLine({
  bank,
  agency,
  account_number,
}: Partial<Pick<FinancialAccount, 'bank' | 'agency' | 'account_number'>>): string {
  return [bank?.name, [agency, account_number].filter(Boolean).join(' / ')].filter(Boolean).join(' · ');
}
