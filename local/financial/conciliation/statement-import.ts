import type { Day } from '#core/dates/day';
import { sumMoney } from '#core/money/money';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { financialAccounts, type StoredAccount } from '../account-records.ts';
import { compareLines, daysOf } from './known-lines.ts';
import { type OfxLine, type OfxStatement, settleCents } from './ofx.ts';
import { ownStatement } from './statement-account.ts';
import { linkLine } from './statement-links.ts';
import {
  addLines,
  bankBalances,
  type BankStatement,
  changeStatement,
  removeFile,
  type StatementLine,
  statementLines,
  statementOf,
  tellBalance,
} from './statement-records.ts';

type Needs = Pick<Services, 'db'>;

/** Imports the account's statement from a file. Returns the number of new lines. */
export function importFile(
  services: Needs,
  database: string,
  account: StoredAccount,
  statements: readonly OfxStatement[],
): number {
  const { lines, unread, balance, maybeCents } =
    ownStatement(account, financialAccounts(services).all(database), statements) ??
    refuse(400, 'File has no statement of this account');
  const { db_id } = account;
  const stored = statementLines(services).all(database, { account: db_id });
  const keys = new Set(stored.map(({ key }) => key));
  const statement = statementOf(services, database, db_id);
  const { files, version: file, last_file_created_at: previous } = statement;
  const { unknown, missing } = compareLines(stored, lines, files);
  // Other lines may have got the same key, if the bank numbers lines anew or lists the latest first.
  const withKeys = unknown.map((line) => ({
    ...line,
    key: keys.has(line.key) ? `${line.key}|${file}` : line.key,
    file,
  }));
  const added = addLines(services, database, db_id, withKeys);
  if (balance) {
    const { day } = balance;
    const value = maybeCents
      ? settleCents(balance.value, bankBalances(services, database, account)(day))
      : balance.value;
    const own = lines.filter((line) => line.day <= day);
    const [from = day] = daysOf(own);
    const known = [...stored, ...added].filter((line) => line.day >= from && line.day <= day);
    // A file that was exported before others lacks their lines. From a newer one, the bank has dropped them.
    const included = isOlder(statement, own, missing, day) ? own : known;
    const includes = { from, sum: sumMoney(included.map((line) => line.value)) };
    tellBalance(services, database, db_id, { day, value, includes, file });
  }
  const days = daysOf(lines);
  changeStatement(services, database, statementOf(services, database, db_id), {
    files: [...files, { id: file, from: days[0] ?? '', to: days.at(-1), unread, previous }],
    last_file_created_at: new Date().toISOString(),
  });
  return added.length;
}

/** Whether a file with a balance of this day was exported before others that were imported already. */
function isOlder(
  { balances }: BankStatement,
  lines: readonly OfxLine[],
  missing: readonly StatementLine[],
  day: Day,
): boolean {
  const last = daysOf(lines).at(-1) ?? day;
  return (
    balances.some(({ day: later, includes }) => includes && includes.from <= day && day < later) ||
    missing.some((line) => line.day >= last && line.day <= day)
  );
}

/** Removes the last imported file with its lines, links and balance. Returns false if it isn't the last one any more. */
export function undoImport(services: Needs, database: string, account: StoredAccount, file: number): boolean {
  if (statementOf(services, database, account.db_id).files.at(-1)?.id !== file) return false;
  services.db.transaction(() => {
    for (const line of statementLines(services).all(database, { account: account.db_id, file }))
      linkLine(services, database, line, []);
    removeFile(services, database, account.db_id, file);
  });
  return true;
}
