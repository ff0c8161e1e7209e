/*
 * Serves the routes that list, read, create, change and delete financial accounts. A request body
 * passes through changesOf, which checks it and picks the fields a client may set, and saveAccount
 * then stores the record together with its opening entry in the ledger. Balances aren't part of
 * the record, so the account page reads them from the ledger on each request. Accounts leave
 * through toAccount, with string keys where the store has numbers.
 */
import type { FinancialAccount, FinancialAccountChoices, FinancialAccountList } from '#financial/financial-account';
import { FinancialAccountTypeEnum } from '#financial/financial-enums';
import { isDay } from '#core/dates/day';
import { sumMoney, toCents } from '#core/money/money';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import { type RuledArea, allows } from '#local/rest/rights';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import { accountsByName, financialAccounts, newAccount, saveAccount, type StoredAccount } from './account-records.ts';
import { ledgerOf } from './ledger.ts';
import { transactionRecords } from './transaction-records.ts';

/** Users of any of these areas may choose an account. */
const PICKERS: readonly RuledArea[] = ['finances', 'accounts_and_banks', 'lease_management'];

export function registerAccounts(services: Services): void {
  const { api } = services;
  const records = financialAccounts(services);
  const found = ({ database, params }: Pick<Call, 'database' | 'params'>): StoredAccount =>
    records.get(database, params['id']!) ?? refuse(404, 'Not found');
  // One readable area is enough to choose an account, but the level passed on with the answer is
  // that of finances, even if another area gave access.
  const mayPick = (call: Call): void => {
    if (!PICKERS.some((area) => allows(call.level(area), 'read'))) refuse(403, 'notPermitted');
    call.answerLevel(call.level('finances'));
  };

  api.get('/financial/accounts', {}, (call): FinancialAccountList | FinancialAccountChoices => {
    const accounts = accountsByName(services, call.database).map(toAccount);
    if (call.query['financial_account_page'] !== 'true') {
      mayPick(call);
      return { accounts, active_accounts: accounts.filter((account) => account.active) };
    }
    call.require('accounts_and_banks', 'read');
    call.answerLevel(call.level('accounts_and_banks'));
    // The map's keys are numbers while toAccount has already made them strings, hence the
    // conversion below. An account missing from the map shows 0.
    const balances = ledgerOf(services).balances(call.database, 'account', agencyDay());
    const withBalance = accounts.map((account) => ({
      ...account,
      balance: balances.get(Number(account.db_id))?.balance ?? 0,
    }));
    return { total_balance: sumMoney(withBalance.map((account) => account.balance)), accounts: withBalance };
  });
  api.get('/financial/account/:id', {}, (call) => {
    mayPick(call);
    return toAccount(found(call));
  });

  api.post<Partial<FinancialAccount>>('/financial/accounts', { area: 'accounts_and_banks' }, ({ database, body }) => {
    const name = body.name?.trim() || refuse(400, 'Name is required');
    // The first account of a database becomes the default. A default sent by the client has no
    // effect, because changesOf doesn't pick that field.
    const account = saveAccount(
      services,
      database,
      newAccount({ ...changesOf(body), name, default: records.count(database) === 0 }),
    );
    return { db_id: String(account.db_id) };
  });
  api.post<Partial<FinancialAccount>>('/financial/account/:id', { area: 'accounts_and_banks' }, (call) => {
    const account = found(call);
    // The stored record supplies the db_id, which makes saveAccount update instead of insert. It
    // also rewrites the opening entry, so an initial value changed to 0 removes it.
    saveAccount(services, call.database, { ...account, ...changesOf(call.body) });
    return { db_id: String(account.db_id) };
  });
  api.delete('/financial/account/:id', { area: 'accounts_and_banks' }, (call) => {
    const account = found(call);
    // Transactions refer to accounts by string keys, as accountChoice writes them, so a numeric
    // key wouldn't match here.
    const used = transactionRecords(services).count(call.database, { accounts: { has: String(account.db_id) } }) > 0;
    if (used || account.has_integration) refuse(400, 'accountStays');
    ledgerOf(services).write(call.database, 'account', `opening-${account.db_id}`, []);
    records.remove(call.database, account.db_id);
    return {};
  });
}

function toAccount({ db_id, code: _code, ...account }: StoredAccount): FinancialAccount {
  return { db_id: String(db_id), ...account };
}

/** The changes to store. Fields missing in the request stay as they are. */
function changesOf(body: Partial<FinancialAccount>): Partial<StoredAccount> {
  const { name, account_type, bank, agency, account_number, initial_value, start_at, description, favorite, active } =
    body;
  if (name !== undefined && !name.trim()) refuse(400, 'Name is required');
  if (account_type !== undefined && !Object.values(FinancialAccountTypeEnum).includes(account_type))
    refuse(400, 'Account type is invalid');
  if (start_at && !isDay(start_at.slice(0, 10))) refuse(400, 'Start date is invalid');
  const changes = {
    name: name?.trim(),
    account_type,
    bank,
    agency,
    account_number,
    initial_value: initial_value === undefined ? undefined : toCents(Number(initial_value) || 0),
    start_at: start_at?.slice(0, 10) ?? start_at,
    description,
    favorite,
    active,
  };
  // Drops undefined values, which would otherwise overwrite stored fields or defaults when the
  // result is spread. Null stays: a start_at of null clears the date, and the opening entry falls
  // back to the day of creation.
  return Object.fromEntries(Object.entries(changes).filter(([, value]) => value !== undefined));
}
