import { addDays, type Day, daysBetween } from '#core/dates/day';
import { sumMoney, toCents } from '#core/money/money';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { changeTransaction, writeNext } from '../cash-book.ts';
import { amountPaid, joinOpenParts, leaveOpen } from './part-payments.ts';
import { type StatementLine, statementLines } from './statement-records.ts';
import { signedValue, type StoredTransaction, transactionRecords } from '../transaction-records.ts';

type Needs = Pick<Services, 'db'>;
type Link = StatementLine['transactions'][number];

/** The most days between a transaction and its statement line: a weekend and a holiday. */
const NEAR = 5;
const near = (day: Day): { from: Day; to: Day } => ({ from: addDays(day, -NEAR), to: addDays(day, NEAR) });

/**
 * Links the line to these transactions only, and marks them as paid on its day and account. A single one takes the line's
 * amount, and the rest stays open.
 */
export function linkLine(
  services: Needs,
  database: string,
  line: StatementLine,
  ids: readonly number[],
): StatementLine {
  const kept = line.transactions.filter(({ id }) => ids.includes(id));
  for (const link of line.transactions) if (!ids.includes(link.id)) release(services, database, line, link);
  const added = ids.filter((id) => !kept.some((link) => link.id === id));
  const links = added.map((id) => ({ id, before: confirm(services, database, line, id, ids.length === 1) }));
  const transactions = [...kept, ...links];
  return statementLines(services).update(database, line.db_id, {
    transactions,
    touched: line.touched || transactions.length > 0,
  })!;
}

/**
 * Unlinks a transaction and restores its state before the link. A rest that is still open joins it again. A transfer that
 * is also linked to the other account's line stays paid; that line then stores the state before both links.
 */
function release(services: Needs, database: string, line: StatementLine, { id, before }: Link): void {
  const { lines, unlinked } = transactionRecords(services).get(database, id)!;
  const rest = lines.filter((other) => other !== line.db_id);
  const { debit, credit } = before;
  const state = {
    ...(rest.length ? { debit, credit } : before),
    lines: rest,
    unlinked: unlinked === true || [...(unlinked || []), { account: line.account, key: line.key }],
  };
  joinOpenParts(services, database, changeTransaction(services, database, id, state));
  const heir = lines[0] === line.db_id && rest[0] !== undefined && statementLines(services).get(database, rest[0]);
  if (!heir) return;
  const transactions = heir.transactions.map((link) => (link.id === id ? { id, before } : link));
  statementLines(services).update(database, heir.db_id, { transactions });
}

/**
 * Whether an unpaid transaction may have been paid already, so that the bank must not pay it by itself. After users have
 * unlinked it from a statement line, it may until other transactions add up to that line, and no equal line is open.
 */
export function mayBePaid(services: Needs, database: string, transaction: StoredTransaction): boolean {
  const { unlinked, debit, due_date } = transaction;
  // Earlier versions didn't store the lines.
  if (!Array.isArray(unlinked)) return !!unlinked;
  const records = statementLines(services);
  const lines = unlinked.flatMap(({ account, key }) => records.all(database, { account, key }));
  const isExplained = ({ account, value, transactions }: StatementLine): boolean => {
    const linked = transactions.map(({ id }) => transactionRecords(services).get(database, id)!);
    return sumMoney(linked.map((one) => signedValue(one, account))) === value;
  };
  // Lines are missing after their import was undone.
  if (lines.length < unlinked.length || !lines.every(isExplained)) return true;
  const expected = { account: debit, value: signedValue(transaction), day: due_date };
  return [expected, ...lines].some(({ account, value, day }) =>
    records.count(database, { account, cents: Math.round(value * 100), day: near(day), open: true }),
  );
}

function confirm(services: Needs, database: string, line: StatementLine, id: number, isAlone: boolean): Link['before'] {
  const transaction = transactionRecords(services).get(database, id) ?? refuse(404, 'Transaction not found');
  if (isTaken(services, database, id, line.account)) refuse(400, 'Transaction is reconciled already');
  const { paid, paid_at, debit, credit, transaction_type, lines } = transaction;
  const elsewhere = debit !== line.account && credit !== line.account;
  const side =
    transaction_type === 'income' || (transaction_type === 'transference' && line.value > 0) ? 'credit' : 'debit';
  const here = { ...transaction, ...(elsewhere && { [side]: line.account }) };
  const value = isAlone ? amountPaid(services, database, line, here) : here.value;
  // An endless series goes on with the amount of its last repetition, so create the next one first.
  if (transaction.goes_on && value !== here.value) writeNext(services, database, transaction);
  const after = changeTransaction(services, database, id, {
    value,
    paid: true,
    // A transfer may already be linked to the other account's line. Keep its day of payment then.
    paid_at: lines.length ? paid_at : line.day,
    debit: here.debit,
    credit: here.credit,
    lines: [...lines, line.db_id],
  });
  const isPart = Math.abs(value) < Math.abs(here.value);
  if (isPart) leaveOpen(services, database, after, toCents(here.value - value));
  return { paid, paid_at, debit, credit, value: isPart ? value : here.value };
}

/** Whether no further line of the account can be linked to the transaction. */
export function isTaken(services: Needs, database: string, id: number, account: number): boolean {
  const transaction = transactionRecords(services).get(database, id) ?? refuse(404, 'Transaction not found');
  const { transaction_type, lines } = transaction;
  return (
    (transaction_type !== 'transference' && lines.length > 0) || isConfirmedOn(services, database, transaction, account)
  );
}

/** Whether a line of this account is linked to the transaction. Transfers have one line in each account. */
export function isConfirmedOn(
  services: Needs,
  database: string,
  { lines }: StoredTransaction,
  account: number,
): boolean {
  return lines.some((id) => statementLines(services).get(database, id)?.account === account);
}

/**
 * Transactions that match a line by day and value, nearest day first. Only for accounts with such a line that isn't
 * linked yet.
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
  const alike = transactionRecords(services).all(database, { cents: Math.abs(cents), day: near(day) });
  const distance = ({ paid, paid_at, due_date }: StoredTransaction, from = day): number =>
    Math.abs(daysBetween(from, (paid && paid_at) || due_date));
  return [...accounts]
    .flatMap((account) => {
      // An equal line on a day nearer to the transaction is more likely to stand for it.
      const others = statementLines(services)
        .all(database, { account, cents, open: true })
        .filter(({ touched }) => !touched);
      return alike
        .filter(({ debit, credit }) => debit === account || credit === account)
        .filter(
          (transaction) =>
            Math.round(signedValue(transaction, account) * 100) === cents &&
            !isConfirmedOn(services, database, transaction, account) &&
            !others.some((line) => distance(transaction, line.day) < distance(transaction)),
        )
        .map((transaction) => ({ transaction, account }));
    })
    .sort((one, other) => distance(one.transaction) - distance(other.transaction))
    .slice(0, 10);
}
