/*
 * Fills the operating account's bank statement for the demo. Booked transactions become statement
 * lines, three invented lines without a transaction join them, and all are stored with a matching
 * balance. Each booked line has a key made from its transaction's number, and the same key leads
 * back to the transaction when old lines are linked. The balance is told first, then the lines are
 * added, and linking works on the lines that this gives back.
 */
import { addDays, type Day } from '#core/dates/day';
import { sumMoney } from '#core/money/money';
import type { DemoBook } from '#local/demo/book';
import { dayOfTransaction } from '#financial/transaction-status';
import type { Services } from '#local/services';
import type { StoredAccount } from '../account-records.ts';
import { bankWords } from '../conciliation/bank-words.ts';
import { ledgerOf } from '../ledger.ts';
import { linkLine } from '../conciliation/statement-links.ts';
import {
  addLines,
  changeStatement,
  type NewLine,
  statementOf,
  tellBalance,
} from '../conciliation/statement-records.ts';
import { signedValue, type StoredTransaction, transactionRecords } from '../transaction-records.ts';

/** The number of days whose lines aren't linked yet. */
const OPEN_DAYS = 12;

/** A bank statement of the last months. Lines older than two weeks are linked. */
export function writeDemoStatement(services: Services, database: string, book: DemoBook): void {
  const { db_id: account } = book.find<StoredAccount>('financial_account', 'operating');
  const [from, compared, yesterday] = [book.monthDay(-3, 1), book.day(-OPEN_DAYS), book.day(-1)];
  const ledger = ledgerOf(services);
  const known = transactionRecords(services).all(
    database,
    { accounts: { has: String(account) }, day: { from, to: yesterday } },
    ['day'],
  );
  // Unpaid landlord transactions are left out, but other unpaid ones stay. Transaction 17 gets the
  // key DEMO17.
  const byKey = new Map(
    known
      .filter((transaction) => !transaction.landlord || transaction.paid)
      .map((one): [string, StoredTransaction] => [`DEMO${one.db_id}`, one]),
  );
  const lines = [...byKey].map(([key, transaction]): NewLine => {
    const [day, value] = [dayOfTransaction(transaction), signedValue(transaction, account)];
    return { key, day, value, description: bankWords(transaction, account) };
  });
  // Lines without a transaction.
  const unknown = (key: string, day: Day, value: number, description: string): NewLine => ({
    key,
    day,
    value,
    description,
  });
  // These keys aren't in `byKey`, so `isCompared` is false for them and they stay open.
  lines.push(
    unknown('DEMO-A', book.day(-6), -12.9, 'TARIFA TED ELETRONICA'),
    unknown('DEMO-B', book.day(-4), 350, 'PIX RECEBIDO MARCOS TAVARES'),
    unknown('DEMO-C', book.day(-2), -49.9, 'ANUIDADE CARTAO EMPRESA'),
  );
  // One bill was paid but is still marked as unpaid.
  const isCompared = ({ key, day }: NewLine): boolean => day <= compared && byKey.get(key)?.paid === true;
  // Open are the lines of the last days, the invented ones, and older ones whose transaction is
  // still unpaid.
  const open = lines.filter((line) => !isCompared(line)).map((line) => line.value);
  // The ledger's balance at the compared day doesn't cover the open lines, so they are added. With
  // 1000 in the ledger and just the three invented lines, it would be 1000 - 12.9 + 350 - 49.9 =
  // 1287.2.
  const balance = {
    day: yesterday,
    value: sumMoney([ledger.balance(database, 'account', compared, account).balance, ...open]),
  };
  const inOrder = lines.toSorted((one, other) => (one.day < other.day ? -1 : 1));
  // The first line exists even if the account has no transactions, because three lines were pushed
  // above.
  const includes = { from: inOrder[0]!.day, sum: sumMoney(lines.map(({ value }) => value)) };
  tellBalance(services, database, account, { ...balance, includes });
  for (const line of addLines(services, database, account, inOrder)) {
    if (isCompared(line)) linkLine(services, database, line, [byKey.get(line.key)!.db_id]);
  }
  changeStatement(services, database, statementOf(services, database, account), {
    last_file_created_at: `${addDays(book.today, -1)}T21:12:00.000Z`,
  });
}
