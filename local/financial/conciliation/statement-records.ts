import type { Day } from '#core/dates/day';
import { toCents } from '#core/money/money';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import { ledgerOf } from '../ledger.ts';
import type { StoredTransaction } from '../transaction-records.ts';
import type { ToldBalance } from './ofx.ts';

/** The transaction's state before it was linked, to be restored when the link is removed. */
type BeforeLink = Pick<StoredTransaction, 'paid' | 'paid_at' | 'debit' | 'credit'>;

export interface StatementLine extends Stored {
  account: number;
  /** The bank's key, which prevents importing a line twice. */
  key: string;
  day: Day;
  value: number;
  description: string;
  status: '' | 'deleted';
  transactions: { id: number; before: BeforeLink }[];
  /** Whether the line has ever been linked. Then only users can link it again. */
  touched: boolean;
  /** True if the line comes from the simulated bank. */
  simulated: boolean;
  /** The statement's version when the line was last saved. */
  version: number;
}

/** An account's statement as a whole. */
export interface BankStatement extends Stored {
  account: number;
  /** Increases with every change, so that clients notice changes by others. */
  version: number;
  last_file_created_at: string | null;
  /** Balances that the bank has sent, earliest first. */
  balances: ToldBalance[];
  /** Timestamps: when the pending request to the bank began, and when the bank last answered. */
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
  // Statements stored by earlier versions have no balances.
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

/** Stores the lines whose keys are new. */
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

/** Stores the bank's balance at the end of a day. */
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
 * The bank's balance at the end of a day, calculated from the next balance that the bank has sent, or else from the
 * last one. So a month that was never imported doesn't make the others wrong.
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
