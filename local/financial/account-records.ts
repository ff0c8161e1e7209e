import {
  type AccountChoice,
  fillFinancialAccount,
  type FinancialAccount,
  preferredAccount,
} from '#financial/financial-account';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import { ledgerOf } from './ledger.ts';

export interface StoredAccount extends Stored, Omit<FinancialAccount, 'db_id' | 'balance' | 'created_at'> {
  created_at: string;
}

export const financialAccounts = openOnce<StoredAccount>({
  name: 'financial_account',
  columns: { active: (account) => account.active, name: (account) => account.name.toLowerCase() },
  orders: [['name']],
});

/** Fills in the defaults of a new account. */
export function newAccount(
  account: Partial<StoredAccount> & Pick<StoredAccount, 'name'>,
): Omit<StoredAccount, keyof Stored> {
  return { ...fillFinancialAccount(), created_at: new Date().toISOString(), ...account };
}

/** Creates or changes an account, with its opening balance in the ledger. */
export function saveAccount(
  services: Pick<Services, 'db'>,
  database: string,
  account: Partial<StoredAccount> & Omit<StoredAccount, keyof Stored>,
): StoredAccount {
  return services.db.transaction(() => {
    const records = financialAccounts(services);
    const stored = account.db_id
      ? records.update(database, account.db_id, account)!
      : records.insert(database, account);
    const { db_id: holder, start_at, created_at, initial_value } = stored;
    const opening = initial_value
      ? [{ holder, day: start_at ?? agencyDay(created_at), amount: initial_value, settled: true }]
      : [];
    ledgerOf(services).write(database, 'account', `opening-${holder}`, opening);
    return stored;
  });
}

/** All accounts by their keys, to look up names for lists. */
export function accountsByKey(services: Pick<Services, 'db'>, database: string): Map<number, StoredAccount> {
  return new Map(
    financialAccounts(services)
      .all(database)
      .map((account) => [account.db_id, account]),
  );
}

/** All accounts by name. While no active one is the default, the first active checking account is. */
export function accountsByName(services: Pick<Services, 'db'>, database: string): StoredAccount[] {
  const accounts = financialAccounts(services).all(database, {}, ['name']);
  const active = accounts.filter((account) => account.active);
  if (active.some((account) => account.default)) return accounts;
  const main = active.find((account) => account.account_type === 'checking_account');
  return accounts.map((account) => (account === main ? { ...account, default: true } : account));
}

/** The account of entries that name none. If no account is active, it is an inactive one. */
export function usualAccount(services: Pick<Services, 'db'>, database: string): StoredAccount | undefined {
  const accounts = accountsByName(services, database);
  return preferredAccount(accounts.filter((account) => account.active)) ?? preferredAccount(accounts);
}

/** The account as stored in entries. */
export function accountChoice(account: StoredAccount | undefined): AccountChoice | null {
  return account ? { db_id: String(account.db_id), name: account.name } : null;
}
