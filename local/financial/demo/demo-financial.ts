/*
 * Sets up the finances of one demo agency in the order in which the steps depend on each other.
 * Accounts are saved first and kept in the book under their keys, where the cash book and the
 * landlords' entries look them up. The bank statements come last, after the transactions have been
 * written. The crowd story gets only the starting finances and none of this.
 */
import type { DemoAgency } from '#local/demo/agencies';
import type { DemoBook } from '#local/demo/book';
import { saveIntegration } from '#local/integrations/entries';
import type { Services } from '#local/services';
import { newAccount, saveAccount } from '../account-records.ts';
import { bankWithCode } from '../banks.ts';
import { DemoCashBook } from './demo-cash-book.ts';
import { writeDemoLandlords } from './demo-landlords.ts';
import { ACCOUNTS, type AccountKey } from './demo-plans.ts';
import { writeDemoStatement } from './demo-statement.ts';
import { writeSampleStatement } from './sample-statement.ts';
import { writeCategories, writeStartingFinances } from '../starting-finances.ts';

/**
 * Every key of ACCOUNTS needs an entry here, since the kind of each account is looked up by its
 * key.
 */
const KINDS = {
  operating: 'checking_account',
  digital: 'digital_account',
  savings: 'savings_and_investments',
  cash: 'others',
} as const;

/** Creates the accounts, a year of transactions and a bank statement. */
export function writeDemoFinances(
  services: Services,
  { database, story, account_type }: DemoAgency,
  book: DemoBook,
): void {
  if (story === 'crowd') {
    writeStartingFinances(services, database, account_type);
    return;
  }
  writeCategories(services, database, account_type);
  // Two months before the first regular bills, so the accounts are open when their transactions
  // begin.
  const opened = { start_at: book.monthDay(-14, 1), created_at: `${book.monthDay(-14, 1)}T12:00:00.000Z` };
  // Object.entries types its keys as plain strings. The cast restores AccountKey, which KINDS and
  // the comparisons below rely on.
  for (const [key, { bank, ...account }] of Object.entries(ACCOUNTS[story]) as [
    AccountKey,
    (typeof ACCOUNTS)['homes'][AccountKey],
  ][]) {
    const main = { favorite: key === 'operating', default: key === 'operating', has_integration: key === 'digital' };
    const whole = newAccount({ ...account, ...main, ...opened, account_type: KINDS[key], bank: bankWithCode(bank) });
    const { db_id, name } = book.keep('financial_account', key, saveAccount(services, database, whole));
    // The integration needs the account's key, so configure it here.
    if (key === 'digital' && story === 'homes') {
      const keys = { credential: `simulado-${database}`, api_key: `simulado-${database}` };
      saveIntegration(services, database, 'PJBank', { active: true, ...keys, account: { db_id, name } });
    }
  }
  // This account isn't kept in the book, so no key leads to it and the cash book can't choose it.
  const closed = {
    name: 'Conta antiga',
    account_type: 'checking_account',
    bank: bankWithCode('104'),
    agency: '1370',
    account_number: '00021884-0',
  } as const;
  saveAccount(
    services,
    database,
    newAccount({ ...closed, ...opened, active: false, description: 'Encerrada na mudança de banco.' }),
  );

  new DemoCashBook(services, database, story, book).write();
  // Needs the operating account from the loop above, which pays for the repairs and receives the
  // refunds.
  if (story === 'homes') writeDemoLandlords(services, database, book);
  writeDemoStatement(services, database, book);
  writeSampleStatement(services, database, book);
}
