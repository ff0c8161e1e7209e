import { addDays, type Day, daysBetween } from '#core/dates/day';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { changeTransaction } from '../cash-book.ts';
import { type StatementLine, statementLines } from './statement-records.ts';
import { signedValue, type StoredTransaction, transactionRecords } from '../transaction-records.ts';

type Needs = Pick<Services, 'db'>;
type Link = StatementLine['transactions'][number];

/** How many days may lie between a transaction and its line: a weekend and a holiday. */
const NEAR = 5;

/** Links a line to exactly these transactions. The bank's word counts: they were paid on its day, on its account. */
export function linkLine(
  services: Needs,
  database: string,
  line: StatementLine,
  ids: readonly number[],
): StatementLine {
  const kept = line.transactions.filter(({ id }) => ids.includes(id));
  for (const link of line.transactions) if (!ids.includes(link.id)) release(services, database, line, link);
  const added = ids.filter((id) => !kept.some((link) => link.id === id));
  const links = added.map((id) => ({ id, before: confirm(services, database, line, id) }));
  const transactions = [...kept, ...links];
  return statementLines(services).update(database, line.db_id, {
    transactions,
    touched: line.touched || transactions.length > 0,
  })!;
}

/** A transfer that another account's line still confirms stays paid; that line then knows how it was before both. */
function release(services: Needs, database: string, line: StatementLine, { id, before }: Link): void {
  const { lines } = transactionRecords(services).get(database, id)!;
  const rest = lines.filter((other) => other !== line.db_id);
  const { debit, credit } = before;
  changeTransaction(services, database, id, { ...(rest.length ? { debit, credit } : before), lines: rest });
  const heir = lines[0] === line.db_id && rest[0] !== undefined && statementLines(services).get(database, rest[0]);
  if (!heir) return;
  const transactions = heir.transactions.map((link) => (link.id === id ? { id, before } : link));
  statementLines(services).update(database, heir.db_id, { transactions });
}

function confirm(services: Needs, database: string, line: StatementLine, id: number): Link['before'] {
  const transaction = transactionRecords(services).get(database, id) ?? refuse(404, 'Transaction not found');
  if (isConfirmedOn(services, database, transaction, line.account)) refuse(400, 'Transaction is reconciled already');
  const { paid, paid_at, debit, credit, transaction_type, lines } = transaction;
  const elsewhere = debit !== line.account && credit !== line.account;
  const side =
    transaction_type === 'income' || (transaction_type === 'transference' && line.value > 0) ? 'credit' : 'debit';
  // Another account's line can still confirm the other end of a transfer.
  changeTransaction(services, database, id, {
    paid: true,
    paid_at: lines.length ? paid_at : line.day,
    ...(elsewhere && { [side]: line.account }),
    lines: [...lines, line.db_id],
  });
  return { paid, paid_at, debit, credit };
}

/** Whether a line of this account's statement stands for the transaction. A transfer has one at each of its accounts. */
export function isConfirmedOn(
  services: Needs,
  database: string,
  { lines }: StoredTransaction,
  account: number,
): boolean {
  return lines.some((id) => statementLines(services).get(database, id)?.account === account);
}

/**
 * The transactions that a line of this day and value may stand for, the nearest first. Only accounts
 * whose statement has such a line that is still open are looked at.
 */
export function candidatesFor(
  services: Needs,
  database: string,
  day: Day,
  value: number,
): { transaction: StoredTransaction; account: number }[] {
  const cents = Math.round(value * 100);
  const accounts = new Set(
    statementLines(services)
      .all(database, { day, cents, open: true })
      .map((line) => line.account),
  );
  const near = transactionRecords(services).all(database, {
    cents: Math.abs(cents),
    day: { from: addDays(day, -NEAR), to: addDays(day, NEAR) },
  });
  const distance = ({ transaction }: { transaction: StoredTransaction }): number =>
    Math.abs(daysBetween(day, (transaction.paid && transaction.paid_at) || transaction.due_date));
  return [...accounts]
    .flatMap((account) =>
      near
        .filter(({ debit, credit }) => debit === account || credit === account)
        .filter(
          (transaction) =>
            Math.round(signedValue(transaction, account) * 100) === cents &&
            !isConfirmedOn(services, database, transaction, account),
        )
        .map((transaction) => ({ transaction, account })),
    )
    .sort((one, other) => distance(one) - distance(other))
    .slice(0, 10);
}
