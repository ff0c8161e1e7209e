import { foldAccents } from '#core/texts/fold-accents';
import type { ImportedStatement } from '#financial/conciliation';
import type { Services } from '#local/services';
import type { StoredAccount } from '../account-records.ts';
import { type OfxLine, type OfxStatement, settleCents } from './ofx.ts';
import {
  addLines,
  bankBalance,
  changeStatement,
  type StatementLine,
  statementLines,
  statementOf,
  tellBalance,
} from './statement-records.ts';

/** Stores the new lines of a statement file. Returns their number and the lines that couldn't be read. */
export function importStatement(
  services: Services,
  database: string,
  account: StoredAccount,
  { lines, unread, balance, maybeCents }: OfxStatement,
): ImportedStatement {
  const { db_id, initial_value } = account;
  const stored = statementLines(services).all(database, { account: db_id });
  return services.db.transaction(() => {
    const added = addLines(services, database, db_id, unknownLines(stored, lines));
    if (balance) {
      const expected = bankBalance(
        services,
        database,
        statementOf(services, database, db_id),
        initial_value,
        balance.day,
      );
      const value = maybeCents ? settleCents(balance.value, expected) : balance.value;
      tellBalance(services, database, db_id, { ...balance, value });
    }
    const last_file_created_at = new Date().toISOString();
    changeStatement(services, database, statementOf(services, database, db_id), { last_file_created_at });
    const days = lines.map(({ day }) => day).toSorted();
    return { count: added.length, ...(days.length && { last_day: days.at(-1)! }), unread };
  });
}

/**
 * Removes lines that are stored already. Banks that change their keys send known lines under new ones, so the remaining
 * lines are compared by day, value and text, and counted.
 */
function unknownLines(stored: readonly StatementLine[], read: readonly OfxLine[]): OfxLine[] {
  const keys = new Set(read.map(({ key }) => key));
  const known = new Set(stored.map(({ key }) => key));
  const renumbered = Map.groupBy(
    stored.filter(({ key }) => !keys.has(key)),
    sameMovement,
  );
  return read.filter((line) => !known.has(line.key) && !renumbered.get(sameMovement(line))?.pop());
}

const sameMovement = ({ day, value, description }: Omit<OfxLine, 'key'>): string =>
  `${day}|${value}|${foldAccents(description).toLowerCase()}`;
