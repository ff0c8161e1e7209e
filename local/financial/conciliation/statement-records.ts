import type { Day } from '#core/dates/day';
import { toCents } from '#core/money/money';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import { ledgerOf } from '../ledger.ts';
import type { StoredTransaction } from '../transaction-records.ts';

/** How a transaction stood before a statement line confirmed it, for the case that the link is taken back. */
type BeforeLink = Pick<StoredTransaction, 'paid' | 'paid_at' | 'debit' | 'credit'>;

export interface StatementLine extends Stored {
  account: number;
  /** The bank's own key, so that no line is read twice. */
  key: string;
  day: Day;
  value: number;
  description: string;
  status: '' | 'deleted';
  transactions: { id: number; before: BeforeLink }[];
  /** It has been linked once, by whomever; from then on the user decides. */
  touched: boolean;
  /** No bank was asked for it. */
  simulated: boolean;
}

/** What is known of an account's statement as a whole. */
export interface BankStatement extends Stored {
  account: number;
  /** Rises with every change, so that clients notice those of others. */
  version: number;
  last_file_created_at: string | null;
  /** The latest balance that the bank has told. */
  balance: { day: Day; value: number } | null;
  /** Instants in milliseconds: since when the bank is being asked, and when it last answered. */
  asking_since: number | null;
  asked_at: number | null;
}

export const statementLines = openOnce<StatementLine>({
  name: 'statement_line',
  columns: {
    account: (line) => line.account,
    day: (line) => line.day,
    key: (line) => line.key,
    cents: (line) => Math.round(line.value * 100),
    open: (line) => line.status !== 'deleted' && line.transactions.length === 0,
  },
  orders: [
    ['account', 'day'],
    ['day', 'cents'],
  ],
});

const statements = openOnce<BankStatement>({
  name: 'bank_statement',
  columns: { account: (statement) => statement.account },
});

export function statementOf(services: Pick<Services, 'db'>, database: string, account: number): BankStatement {
  const records = statements(services);
  const known = records.all(database, { account })[0];
  return (
    known ??
    records.insert(database, {
      account,
      version: 1,
      last_file_created_at: null,
      balance: null,
      asking_since: null,
      asked_at: null,
    })
  );
}

export function changeStatement(
  services: Pick<Services, 'db'>,
  database: string,
  { db_id }: BankStatement,
  changes: Partial<BankStatement>,
): BankStatement {
  return statements(services).update(database, db_id, changes)!;
}

export type NewLine = Pick<StatementLine, 'key' | 'day' | 'value' | 'description'> & Partial<StatementLine>;

/** Adds the lines that aren't known yet, and the bank's balance if it is the latest. */
export function addLines(
  services: Pick<Services, 'db'>,
  database: string,
  account: number,
  lines: readonly NewLine[],
  balance: BankStatement['balance'],
): StatementLine[] {
  const records = statementLines(services);
  return services.db.transaction(() => {
    const known = new Set(records.all(database, { account }).map((line) => line.key));
    const added = lines
      .filter((line) => !known.has(line.key))
      .map((line) =>
        records.insert(database, { status: '', transactions: [], touched: false, simulated: false, ...line, account }),
      );
    for (const { db_id, day, value: amount } of added) {
      ledgerOf(services).write(database, 'statement', String(db_id), [{ holder: account, day, amount, settled: true }]);
    }
    const statement = statementOf(services, database, account);
    const later = balance && (!statement.balance || balance.day >= statement.balance.day) ? { balance } : {};
    changeStatement(services, database, statement, { version: statement.version + 1, ...later });
    return added;
  });
}

/** What the account held at the end of a day by the bank's word: from the balance that it told, over the lines between. */
export function bankBalance(
  services: Pick<Services, 'db'>,
  database: string,
  { account, balance }: BankStatement,
  opening: number,
  day: Day,
): number {
  const sumAt = (until: Day): number => ledgerOf(services).balance(database, 'statement', until, account).balance;
  return toCents(balance ? balance.value + sumAt(day) - sumAt(balance.day) : opening + sumAt(day));
}
