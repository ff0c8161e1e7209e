import type { Day } from '#core/dates/day';
import { toCents } from '#core/money/money';
import type { Services } from '#local/services';
import type { Database } from '#local/store/database';

/** The agency's accounts, the landlords' accounts, and the agency's accounts according to the bank. */
export type Book = 'account' | 'landlord' | 'statement';

export interface LedgerLine {
  /** The key of the account. */
  holder: number;
  day: Day;
  amount: number;
  /** Whether the money has moved. Otherwise it is expected on that day. */
  settled: boolean;
}

/** The present balance, and the balance if everything due had been paid. */
export interface Balance {
  balance: number;
  predicted: number;
}

/** A line as it is stored. */
interface Movement {
  holder: number;
  day: Day;
  cents: number;
  settled: number;
}

interface Sums {
  settled: number | null;
  every: number | null;
}

/** The entries that the opening balance of an account consists of. */
const OPENING = "entry GLOB 'account:opening-*'";

/** The key of the entry that takes an account's earlier payments off its opening balance. */
const earlierThan = (holder: number): string => `account:opening-${holder}-earlier`;

const SUMS = 'SUM(CASE WHEN settled THEN cents ELSE 0 END) AS settled, SUM(cents) AS every';

/**
 * All movements of all accounts, in cents. Balances are sums of this table, so they need no records and always agree
 * with them.
 */
export class Ledger {
  readonly #db: Database;

  constructor(db: Database) {
    this.#db = db;
    db.exec(`CREATE TABLE IF NOT EXISTS ledger (database TEXT, entry TEXT, book TEXT, holder INTEGER, day TEXT, cents INTEGER, settled INTEGER);
      CREATE INDEX IF NOT EXISTS ledger_entry ON ledger (database, entry);
      CREATE INDEX IF NOT EXISTS ledger_day ON ledger (database, book, holder, day, settled, cents)`);
    // Ledgers stored by earlier versions lack these.
    const accounts = db.all<{ database: string; holder: number }>(
      `SELECT DISTINCT database, holder FROM ledger WHERE ${OPENING}`,
    );
    for (const { database, holder } of accounts) this.#balanceEarlier(database, holder);
  }

  /** Replaces the movements of an entry. Without lines it has none. */
  write(database: string, book: Book, entry: string, lines: readonly LedgerLine[]): void {
    const key = `${book}:${entry}`;
    const before = this.#db.all<Movement>(
      'SELECT holder, day, cents, settled FROM ledger WHERE database = ? AND entry = ?',
      database,
      key,
    );
    this.#db.run('DELETE FROM ledger WHERE database = ? AND entry = ?', database, key);
    const after = lines.map(({ amount, settled, ...line }): Movement => ({
      ...line,
      cents: Math.round(toCents(amount) * 100),
      settled: Number(settled),
    }));
    for (const { holder, day, cents, settled } of after)
      this.#db.run(
        'INSERT INTO ledger (database, entry, book, holder, day, cents, settled) VALUES (?, ?, ?, ?, ?, ?, ?)',
        ...[database, key, book, holder, day, cents, settled],
      );
    if (book !== 'account') return;
    if (entry.startsWith('opening-'))
      for (const holder of new Set([...before, ...after].map((line) => line.holder)))
        this.#balanceEarlier(database, holder);
    else {
      for (const line of before) this.#moveEarlier(database, line, line.cents);
      for (const line of after) this.#moveEarlier(database, line, -line.cents);
    }
  }

  /**
   * The opening balance already contains all earlier payments. So take these off it again, and entering them changes
   * only the balances before that day.
   */
  #balanceEarlier(database: string, holder: number): void {
    this.#db.run('DELETE FROM ledger WHERE database = ? AND entry = ?', database, earlierThan(holder));
    this.#db.run(
      `INSERT INTO ledger (database, entry, book, holder, day, cents, settled)
        SELECT database, ?, book, holder, day, (
          SELECT COALESCE(-SUM(line.cents), 0) FROM ledger AS line
          WHERE line.database = opening.database AND line.book = opening.book AND line.holder = opening.holder
            AND line.day < opening.day AND line.settled
        ), 1
        FROM ledger AS opening WHERE database = ? AND entry = ?`,
      earlierThan(holder),
      database,
      `account:opening-${holder}`,
    );
  }

  /** Changes that sum by one payment: adding up all of them again would take long for each. */
  #moveEarlier(database: string, { holder, day, settled }: Movement, cents: number): void {
    if (!settled) return;
    this.#db.run(
      'UPDATE ledger SET cents = cents + ? WHERE database = ? AND entry = ? AND day > ?',
      cents,
      database,
      earlierThan(holder),
      day,
    );
  }

  /** The balance at the end of a day, of one account or of all. */
  balance(database: string, book: Book, day: Day, holder?: number): Balance {
    const [filter, values] = holder === undefined ? ['', []] : [' AND holder = ?', [holder]];
    const sums = this.#db.one<Sums>(
      `SELECT ${SUMS} FROM ledger WHERE database = ? AND book = ?${filter} AND day <= ?`,
      database,
      book,
      ...values,
      day,
    );
    return toBalance(sums);
  }

  /** The opening balances of accounts that were opened in the period. That money existed before. */
  opened(database: string, from: Day, to: Day, holder?: number): number {
    const [filter, values] = holder === undefined ? ['', []] : [' AND holder = ?', [holder]];
    const sums = this.#db.one<Sums>(
      `SELECT ${SUMS} FROM ledger WHERE database = ? AND book = 'account'${filter} AND day BETWEEN ? AND ? AND ${OPENING}`,
      database,
      ...values,
      from,
      to,
    );
    return toBalance(sums).balance;
  }

  /** The balance of every account at the end of a day. */
  balances(database: string, book: Book, day: Day): Map<number, Balance> {
    const rows = this.#db.all<Sums & { holder: number }>(
      `SELECT holder, ${SUMS} FROM ledger WHERE database = ? AND book = ? AND day <= ? GROUP BY holder`,
      database,
      book,
      day,
    );
    return new Map(rows.map((row) => [row.holder, toBalance(row)]));
  }

  /** The sum of each day with movements, earliest first, without opening balances. */
  days(database: string, book: Book, from: Day, to: Day, holder?: number): (Balance & { day: Day })[] {
    const [filter, values] = holder === undefined ? ['', []] : [' AND holder = ?', [holder]];
    return this.#db
      .all<Sums & { day: Day }>(
        `SELECT day, ${SUMS} FROM ledger WHERE database = ? AND book = ?${filter} AND day BETWEEN ? AND ? AND NOT ${OPENING} GROUP BY day ORDER BY day`,
        database,
        book,
        ...values,
        from,
        to,
      )
      .map((row) => ({ day: row.day, ...toBalance(row) }));
  }
}

function toBalance(sums: Sums | undefined): Balance {
  return { balance: (sums?.settled ?? 0) / 100, predicted: (sums?.every ?? 0) / 100 };
}

const opened = new WeakMap<Database, Ledger>();

export function ledgerOf({ db }: Pick<Services, 'db'>): Ledger {
  let ledger = opened.get(db);
  if (!ledger) opened.set(db, (ledger = new Ledger(db)));
  return ledger;
}
