import type { Day } from '#core/dates/day';
import type { Bank } from './banks.service';
import type { FinancialAccountTypeEnum } from './financial-enums';

/** A place where the agency keeps money. */
export interface FinancialAccount {
  /** Absent until the account has been created. */
  db_id?: string;
  name: string;
  account_type: FinancialAccountTypeEnum;
  bank: Bank | null;
  /** The branch of the bank. */
  agency: string;
  account_number: string;
  /** The opening balance, which may lie below zero. */
  initial_value: number;
  start_at: Day | null;
  description: string;
  favorite: boolean;
  /** The agency's default account, which the server alone marks. */
  default: boolean;
  active: boolean;
  /** The server fetches its statement from the bank and sends its payments there. */
  has_integration: boolean;
  created_at?: string;
  /** What the account holds today; only the accounts screen is told. */
  balance?: number;
}

/** An account as entries name it. */
export type AccountChoice = Partial<Pick<FinancialAccount, 'db_id'>> & Pick<FinancialAccount, 'name'>;

/** What the accounts screen reads. */
export interface FinancialAccountList {
  /** Of all accounts together. */
  total_balance: number;
  accounts: FinancialAccount[];
}

/** What pickers read. */
export interface FinancialAccountChoices {
  accounts: FinancialAccount[];
  /** Those that new entries can be booked on. */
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

/** The account that a new entry starts with: the favorite one, else the default one, else the first. */
export function preferredAccount<T extends Pick<FinancialAccount, 'favorite' | 'default'>>(
  active: readonly T[],
): T | undefined {
  return active.find((account) => account.favorite) ?? active.find((account) => account.default) ?? active[0];
}

/** What tells an account from others at a glance: "Itaú · 0412 / 38271-5". */
export function bankLine({ bank, agency, account_number }: Partial<FinancialAccount>): string {
  return [bank?.name, [agency, account_number].filter(Boolean).join(' / ')].filter(Boolean).join(' · ');
}
