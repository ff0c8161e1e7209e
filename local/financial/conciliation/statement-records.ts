import { addDays, type Day } from '#core/dates/day';
import { toCents } from '#core/money/money';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import type { StoredAccount } from '../account-records.ts';
import { ledgerOf } from '../ledger.ts';
import type { StoredTransaction } from '../transaction-records.ts';
import type { ToldBalance } from './ofx.ts';

/** The transaction's state before it was linked, to be restored when the link is removed. */
type BeforeLink = Pick<StoredTransaction, 'paid' | 'paid_at' | 'debit' | 'credit'> &
  // Links stored by earlier versions have no value: they didn't change it.
  Partial<Pick<StoredTransaction, 'value'>>;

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
  /** The file that brought the line. */
  file?: number;
}

/** A balance that the bank has sent. */
interface KnownBalance extends ToldBalance {
  /** The lines that it includes: the first day and the sum. Missing for balances stored by earlier versions. */
  includes?: { from: Day; sum: number };
  file?: number;
}

/** An imported file. */
export interface StatementFile {
  id: number;
  /** The first and last day of its lines. */
  from: Day;
  to?: Day | undefined;
  /** The text of lines that couldn't be read. */
  unread?: string[];
  /** When the file before it was imported. */
  previous: string | null;
}

/** An account's statement as a whole. */
export interface BankStatement extends Stored {
  account: number;
  /** Increases with every change, so that clients notice changes by others. */
  version: number;
  last_file_created_at: string | null;
  /** Earliest day first. */
  balances: KnownBalance[];
  /** Latest last. */
  files: StatementFile[];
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
    linked: (line) => line.transactions.length > 0,
    file: (line) => line.file ?? 0,
  },
  orders: [
    ['account', 'day'],
    ['account', 'key'],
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
  // Statements stored by earlier versions have no balances or files.
  if (known) return { ...known, balances: known.balances ?? [], files: known.files ?? [] };
  return records.insert(database, {
    account,
    version: 1,
    last_file_created_at: null,
    balances: [],
    files: [],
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

/** Removes the lines and balances of a file. The lines must not be linked. */
export function removeFile(services: Pick<Services, 'db'>, database: string, account: number, file: number): void {
  for (const { db_id } of statementLines(services).all(database, { account, file })) {
    ledgerOf(services).write(database, 'statement', String(db_id), []);
    statementLines(services).remove(database, db_id);
  }
  const statement = statementOf(services, database, account);
  changeStatement(services, database, statement, {
    files: statement.files.filter(({ id }) => id !== file),
    balances: statement.balances.filter((balance) => balance.file !== file),
    last_file_created_at: statement.files.find(({ id }) => id === file)?.previous ?? null,
    version: statement.version + 1,
  });
}

/** Stores a balance that the bank has sent. */
export function tellBalance(
  services: Pick<Services, 'db'>,
  database: string,
  account: number,
  balance: KnownBalance,
): void {
  const statement = statementOf(services, database, account);
  const balances = [...statement.balances, balance].sort((one, other) => one.day.localeCompare(other.day));
  changeStatement(services, database, statement, { balances });
}

/**
 * Returns the bank's balance at the end of any day, calculated from the next balance that the bank has sent, or else
 * from the last one. So a month that was never imported doesn't make the others wrong.
 */
export function bankBalances(
  services: Pick<Services, 'db'>,
  database: string,
  { db_id, initial_value }: Pick<StoredAccount, 'db_id' | 'initial_value'>,
): (day: Day) => number {
  const sumAt = (day: Day): number => ledgerOf(services).balance(database, 'statement', day, db_id).balance;
  const told = statementOf(services, database, db_id).balances.map(({ day, value, includes }) => {
    const from = includes?.from ?? day;
    const missed = includes ? toCents(sumAt(day) - sumAt(addDays(from, -1)) - includes.sum) : 0;
    return { day, value: value + missed, from, missed, isOld: !includes };
  });
  // If other files have more lines for its days, a balance was told before these, for example at noon.
  const closing = told.filter(({ missed }) => !missed);
  const current = closing.filter(
    ({ day, isOld }) => !isOld || !closing.some((one) => !one.isOld && one.from <= day && one.day >= day),
  );
  const days = [...new Map((closing.length ? current : told).map((balance) => [balance.day, balance])).values()];
  return (day) => {
    const near = days.find((balance) => balance.day >= day) ?? days.at(-1);
    return toCents(near ? near.value + sumAt(day) - sumAt(near.day) : initial_value + sumAt(day));
  };
}
