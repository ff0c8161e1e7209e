import { sumMoney } from '#core/money/money';
import type { ImportedStatement } from '#financial/conciliation';
import type { Services } from '#local/services';
import type { StoredAccount } from '../account-records.ts';
import { firstDay, newLines } from './known-lines.ts';
import { accountKey, type OfxStatement, settleCents } from './ofx.ts';
import { isOwnFile, nameOf } from './statement-account.ts';
import { linkLine } from './statement-links.ts';
import {
  addLines,
  bankBalances,
  changeStatement,
  removeFile,
  statementLines,
  statementOf,
  tellBalance,
} from './statement-records.ts';

type Needs = Pick<Services, 'db'>;

/**
 * Imports a file. If it has several accounts, or is from another account, it returns these instead, for the user to
 * choose from. `chosen` is the user's answer.
 */
export function importFile(
  services: Needs,
  database: string,
  account: StoredAccount,
  statements: readonly OfxStatement[],
  chosen?: string,
): ImportedStatement {
  const own = statements.filter((statement) =>
    chosen === undefined
      ? isOwnFile(services, database, account, statement.account)
      : accountKey(statement.account) === chosen,
  );
  if (own.length === 1 && (chosen !== undefined || statements.length === 1))
    return importStatement(services, database, account, own[0]!);
  const accounts = statements.map((statement) => ({
    id: accountKey(statement.account),
    name: nameOf(statement.account),
    own: own.includes(statement),
  }));
  return { count: 0, accounts };
}

/** Stores the new lines of a statement. Returns their number and the lines that couldn't be read. */
function importStatement(
  services: Needs,
  database: string,
  account: StoredAccount,
  { account: named, lines, unread, balance, maybeCents }: OfxStatement,
): ImportedStatement {
  const { db_id } = account;
  const stored = statementLines(services).all(database, { account: db_id });
  const keys = new Set(stored.map(({ key }) => key));
  const { files, version } = statementOf(services, database, db_id);
  // Other lines may have got the same key, if the bank numbers lines anew or lists the latest first.
  const unknown = newLines(stored, lines, files).map((line) => ({
    ...line,
    key: keys.has(line.key) ? `${line.key}|${version}` : line.key,
    file: version,
  }));
  const added = addLines(services, database, db_id, unknown);
  if (balance) {
    const value = maybeCents
      ? settleCents(balance.value, bankBalances(services, database, account)(balance.day))
      : balance.value;
    const included = lines.filter(({ day }) => day <= balance.day);
    const includes = { from: firstDay(included) || balance.day, sum: sumMoney(included.map((line) => line.value)) };
    tellBalance(services, database, db_id, { ...balance, value, includes, file: version });
  }
  const created_at = new Date().toISOString();
  const file = { id: version, created_at, from: firstDay(lines), account: accountKey(named) };
  changeStatement(services, database, statementOf(services, database, db_id), {
    files: [...files, file],
    last_file_created_at: created_at,
  });
  const last = lines
    .map(({ day }) => day)
    .sort()
    .at(-1);
  return { count: added.length, ...(last && { last_day: last }), unread };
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
