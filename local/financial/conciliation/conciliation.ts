/*
 * Answers the REST calls that compare an account's bank statement with the agency's own
 * transactions. Calls with an account in their path go through `accountOf`, which checks the
 * permission and finds the account; those that also name a line go through `lineOf`. A client
 * reads a month, gets the statement's version as `refresh_key`, and sends that key back when it
 * links a line. Saving links raises the version of both the statement and the line, which is how a
 * later save notices that others came first.
 */
import { addDays, type Day, dayOf, lastOfMonth, partsOf, readDay } from '#core/dates/day';
import { toCents } from '#core/money/money';
import { differ } from '#core/utils/differ';
import type { ConciliationList, ConciliationTransaction } from '#financial/conciliation';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import { financialAccounts, type StoredAccount } from '../account-records.ts';
import { askBank } from './bank-statements.ts';
import { ledgerOf } from '../ledger.ts';
import { readOfx } from './ofx.ts';
import { importFile, undoImport } from './statement-import.ts';
import { candidatesFor, isTaken, linkLine } from './statement-links.ts';
import {
  bankBalances,
  type BankStatement,
  changeStatement,
  type StatementLine,
  statementLines,
  statementOf,
} from './statement-records.ts';
import { kindsFor, seesBalances } from '../kinds.ts';
import { toConciliationItem } from '../transaction-view.ts';
import { transactionRecords } from '../transaction-records.ts';

type Place = Pick<Call, 'database' | 'params' | 'rules'>;

const PAGE = 50;
const AREA = { area: 'finances' } as const;

export function registerConciliation(services: Services): void {
  const { api, db } = services;
  const lines = statementLines(services);
  const accountOf = ({ database, params, rules }: Place): StoredAccount => {
    // A statement has all movements and balances of an account.
    if (!seesBalances({ rules })) refuse(403, 'notPermitted');
    return financialAccounts(services).get(database, params['id']!) ?? refuse(404, 'Not found');
  };
  // The line's id alone would also find lines of other accounts, so the line must belong to the
  // account in the path. `accountOf` runs even if there is no such line, so a missing permission
  // is refused before a missing line.
  const lineOf = (call: Place): StatementLine => {
    const line = lines.get(call.database, call.params['line']!);
    return line?.account === accountOf(call).db_id ? line : refuse(404, 'Not found');
  };

  api.get('/financial/account/:id/conciliation/transactions', AREA, (call) => {
    const { database, query } = call;
    const account = accountOf(call);
    const now = partsOf(agencyDay());
    // A missing, zero or non-numeric year or month falls back to the current one of the agency's
    // day.
    const from =
      dayOf(Number(query['year']) || now.year, Number(query['month']) || now.month, 1) ??
      refuse(400, 'Month is invalid');
    const started = account.start_at ?? agencyDay(account.created_at);
    // Only a month that ends before the account starts is refused. With a start on 15 March,
    // February is refused, but March is shown whole.
    if (account.has_integration && lastOfMonth(from) < started) refuse(404, 'nothingToReconcile');
    // Later pages, and calls for the financial values alone, don't ask the bank again. The
    // conditions come before `askBank`, so that it isn't called at all for them or for accounts
    // without an integration.
    const fresh = (Number(query['page']) || 1) === 1 && query['get_financial_values'] !== 'true';
    const waiting =
      account.has_integration && fresh && askBank(services, database, account, query['reload'] === 'true');
    return monthOf(services, database, account, from, Number(query['page']) || 1, waiting);
  });
  // Without an `account_id` each candidate's account is compared with itself, so the candidates of
  // all accounts stay. Transactions of kinds that the user may not see are dropped.
  api.get('/financial/transactions/conciliation-match', AREA, ({ database, query, rules }) =>
    candidatesFor(services, database, readDay(query['due_date']) ?? refuse(400, 'Invalid date'), Number(query['value']))
      .filter(({ account }) => account === (Number(query['account_id']) || account))
      .filter(({ transaction }) => kindsFor({ rules }).includes(transaction.transaction_type))
      .map(({ transaction, account }) => toConciliationItem(transaction, account)),
  );
  api.post<Partial<ConciliationTransaction>>('/financial/account/:id/conciliation/transaction/:line', AREA, (call) => {
    const { database, body } = call;
    const line = lineOf(call);
    // The body names the whole set of links that the line shall have, not only new ones. Repeated
    // ids count once, and a missing list means no links.
    const ids = [...new Set((body.transactions ?? []).map((item) => Number(item.transaction_id)))];
    const statement = statementOf(services, database, line.account);
    const reload = changedByOthers(statement, body);
    // A colleague has linked the line meanwhile. Keep those links; the client reads the month again and shows them. Until
    // then it keeps its key, so that its next save doesn't undo them either.
    if (reload && line.version > Number(body.refresh_key) && line.transactions.some(({ id }) => !ids.includes(id))) {
      // Nothing is stored here. If the client has key 4, and the line has version 6 and a link
      // that the body lacks, the client gets 4 back, so the same check stops its next save as
      // well.
      return { refresh_key: String(body.refresh_key), reload };
    }
    // Or a colleague has linked a transaction to another line.
    const linked = line.transactions.map(({ id }) => id);
    // Links that the line has already are exempt, as they are no conflict. Here the client gets
    // the current version, since this line has no links of others to protect.
    if (ids.some((id) => !linked.includes(id) && isTaken(services, database, id, line.account)))
      return { refresh_key: String(statement.version), reload: true };
    // A function, because the amounts are read before and after linking. It covers old and new
    // links, as unlinking can change a transaction, too.
    const amounts = (): unknown[] =>
      [...linked, ...ids].map((id) => transactionRecords(services).get(database, id)?.value);
    // The links, the line's status and both versions are stored together or not at all. The first
    // amounts must be read before `linkLine` changes them.
    return db.transaction(() => {
      const version = statement.version + 1;
      const before = amounts();
      const { status } = linkLine(services, database, line, ids);
      // A line with links has an empty status. Without links it gets the one that `linkLine`
      // returns, unless the client asks for an empty one. The line takes the statement's new
      // version, so that it can be compared with a client's key.
      lines.update(database, line.db_id, { status: ids.length || body.status === '' ? '' : status, version });
      changeStatement(services, database, statement, { version });
      // Another amount, or its open rest, may match other lines.
      return { refresh_key: String(version), reload: reload || differ(amounts(), before) };
    });
  });
  // The line stays stored and is only marked as deleted. Its links must be undone first.
  api.delete('/financial/account/:id/conciliation/transaction/:line', AREA, (call) => {
    const line = lineOf(call);
    if (line.transactions.length) refuse(400, 'Transaction is reconciled already');
    lines.update(call.database, line.db_id, { status: 'deleted' });
    return {};
  });
  api.postForm('/financial/account/:id/conciliation', AREA, (call) => {
    const { database, form } = call;
    const account = accountOf(call);
    const file = form.files.find(({ field }) => field === 'uploadFile') ?? refuse(400, 'File is required');
    // Parsing comes before `importFile`, so a file of another format is refused without storing
    // anything.
    const read = readOfx(file.content) ?? refuse(400, 'File is not an OFX statement');
    importFile(services, database, account, read);
    return {};
  });
  // Whoever may import a file may undo that.
  api.delete('/financial/account/:id/conciliation/file/:file', { ...AREA, needs: 'read_write' }, (call) => {
    const { database, params } = call;
    // Files can only be undone from the last one backwards; any other id gives a conflict.
    if (!undoImport(services, database, accountOf(call), Number(params['file']))) refuse(409, 'fileIsNotLast');
    return {};
  });
}

/** Whether others have changed the statement. The client's own running saves have changed the version too. */
function changedByOthers(
  { version }: BankStatement,
  { refresh_key, conciliation_transactions_updating = 1 }: Partial<ConciliationTransaction>,
): boolean {
  // With key 7 and two running saves, version 8 may come from the client's other save, but version
  // 9 means that someone else has saved. Without a key nothing counts as changed.
  return !!refresh_key && version - Number(refresh_key) > conciliation_transactions_updating - 1;
}

/**
 * A page of the month's lines, latest first. The balances are those of all days of the month that have lines, whatever
 * the page.
 */
function monthOf(
  services: Services,
  database: string,
  account: StoredAccount,
  from: Day,
  page: number,
  waiting: boolean,
): ConciliationList {
  const statement = statementOf(services, database, account.db_id);
  const end = lastOfMonth(from);
  // While the bank's answer is awaited, the month has no lines, and so no days with balances and
  // no next page.
  const month = waiting
    ? []
    : statementLines(services)
        .all(database, { account: account.db_id, day: { from, to: end } }, ['day'])
        .toReversed();
  // The days keep the order of the lines, latest first. `conciliations` turns them round, while
  // `financial_values` doesn't.
  const days = [...new Set(month.map((line) => line.day))];
  // For an account opened on 10 March, the balance of 5 March gets the opening amount from the
  // rest of the month. That of 12 March includes it already, and the days from 13 March add
  // nothing, so it counts once.
  const ledger = ledgerOf(services);
  // If the account was opened within the month, its opening balance counts from the beginning.
  const own = (day: Day): number =>
    toCents(
      ledger.balance(database, 'account', day, account.db_id).balance +
        ledger.opened(database, addDays(day, 1), end, account.db_id),
    );
  const bank = bankBalances(services, database, account);
  // Page 2 shows the lines from index 50 to 99, and page 3 follows only if there are more than
  // 100. `last_item` looks at the next line of the month, not of the page, so a day that goes on
  // overleaf isn't marked as ended.
  const start = (page - 1) * PAGE;
  return {
    items: month
      .slice(start, start + PAGE)
      .map((line, i) => toItem(services, database, line, month[start + i + 1]?.day !== line.day)),
    conciliations: days.toReversed().map((day) => ({
      conciliation_paid_at: day,
      conciliation_balance: bank(day),
    })),
    financial_values: days.map((day) => ({ financial_paid_at: day, financial_balance: own(day) })),
    last_financial_balance: own(addDays(from, -1)),
    last_file_created_at: statement.last_file_created_at,
    ...lastFileOf(services, database, statement),
    refresh_key: String(statement.version),
    getting_more_transactions: waiting,
    next_page: month.length > start + PAGE ? page + 1 : null,
  };
}

function lastFileOf(
  services: Services,
  database: string,
  { account, files }: BankStatement,
): Pick<ConciliationList, 'last_file'> {
  const last = files.at(-1);
  if (!last) return {};
  const { id: file, to, unread = [] } = last;
  // Counts are taken from the stored lines that carry the file's id, so they follow later linking.
  const count = (where = {}): number => statementLines(services).count(database, { account, file, ...where });
  return {
    last_file: {
      id: String(file),
      lines: count(),
      linked: count({ linked: true }),
      ...(to && { last_day: to }),
      unread,
    },
  };
}

function toItem(
  services: Services,
  database: string,
  line: StatementLine,
  last_item: boolean,
): ConciliationTransaction {
  const { db_id, description, value, day, status, touched, simulated, account } = line;
  // Ids whose transaction no longer exists are left out.
  const linked = line.transactions.flatMap(({ id }) => transactionRecords(services).get(database, id) ?? []);
  return {
    id: String(db_id),
    description,
    value,
    paid_at: day,
    status,
    transactions: linked.map((transaction) => toConciliationItem(transaction, account)),
    last_item,
    automatically_reconciled: touched,
    ...(simulated && { simulated: true }),
  };
}
