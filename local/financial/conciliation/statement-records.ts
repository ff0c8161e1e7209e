import type { Day } from '#core/dates/day';
import { toCents } from '#core/money/money';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import { ledgerOf } from '../ledger.ts';
import type { StoredTransaction } from '../transaction-records.ts';
import type { ToldBalance } from './ofx.ts';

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
  /** The statement's version when the line was last saved. */
  version: number;
}

/** What is known of an account's statement as a whole. */
export interface BankStatement extends Stored {
  account: number;
  /** Rises with every change, so that clients notice those of others. */
  version: number;
  last_file_created_at: string | null;
  /** What the account held at the end of some days by the bank's word, the earliest first. */
  balances: ToldBalance[];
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
  // Older statements tell no balances.
  if (known) return { ...known, balances: known.balances ?? [] };
  return records.insert(database, {
    account,
    version: 1,
    last_file_created_at: null,
    balances: [],
    asking_since: null,
    asked_at: null,
  });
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

/** Adds the lines whose keys aren't stored yet. */
export function addLines(
  services: Pick<Services, 'db'>,
  database: string,
  account: number,
  lines: readonly NewLine[],
): StatementLine[] {
  const records = statementLines(services);
  return services.db.transaction(() => {
    const known = new Set(records.all(database, { account }).map((line) => line.key));
    const added = lines
      .filter((line) => !known.has(line.key))
      .map((line) =>
        records.insert(database, {
          status: '',
          transactions: [],
          touched: false,
          simulated: false,
          version: 0,
          ...line,
          account,
        }),
      );
    for (const { db_id, day, value: amount } of added) {
      ledgerOf(services).write(database, 'statement', String(db_id), [{ holder: account, day, amount, settled: true }]);
    }
    const statement = statementOf(services, database, account);
    changeStatement(services, database, statement, { version: statement.version + 1 });
    return added;
  });
}

/** Keeps what the bank says that the account held at the end of a day. */
export function tellBalance(
  services: Pick<Services, 'db'>,
  database: string,
  account: number,
  balance: ToldBalance,
): void {
  const statement = statementOf(services, database, account);
  const others = statement.balances.filter(({ day }) => day !== balance.day);
  const balances = [...others, balance].sort((one, other) => (one.day < other.day ? -1 : 1));
  changeStatement(services, database, statement, { balances });
}

/**
 * What the account held at the end of a day by the bank's word: from the next balance that it told, back over the
 * lines between, so that a month that was never imported spoils no other. After the last one it goes forward.
 */
export function bankBalance(
  services: Pick<Services, 'db'>,
  database: string,
  { account, balances }: Pick<BankStatement, 'account' | 'balances'>,
  opening: number,
  day: Day,
): number {
  const sumAt = (until: Day): number => ledgerOf(services).balance(database, 'statement', until, account).balance;
  const told = balances.find((balance) => balance.day >= day) ?? balances.at(-1);
  return toCents(told ? told.value + sumAt(day) - sumAt(told.day) : opening + sumAt(day));
}
