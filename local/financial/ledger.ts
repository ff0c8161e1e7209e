import type { Day } from '#core/dates/day';
import { toCents } from '#core/money/money';
import type { Services } from '#local/services';
import type { Database } from '#local/store/database';

/** The accounts of the agency, those of its landlords, and the agency's accounts as the bank sees them. */
export type Book = 'account' | 'landlord' | 'statement';

export interface LedgerLine {
  /** Whose account it is. */
  holder: number;
  day: Day;
  amount: number;
  /** The money has moved; a line that isn't settled is expected on its day. */
  settled: boolean;
}

/** What an account holds: in truth, and if all that was due by then has been paid. */
export interface Balance {
  balance: number;
  predicted: number;
}

interface Sums {
  settled: number | null;
  every: number | null;
}

const SUMS = 'SUM(CASE WHEN settled THEN cents ELSE 0 END) AS settled, SUM(cents) AS every';

/**
 * Every movement of every account, in cents, beside the records that caused it. Balances are sums
 * over it, so they need no records and can't drift away from them.
 */
export class Ledger {
  readonly #db: Database;

  constructor(db: Database) {
    this.#db = db;
    db.exec(`CREATE TABLE IF NOT EXISTS ledger (database TEXT, entry TEXT, book TEXT, holder INTEGER, day TEXT, cents INTEGER, settled INTEGER);
      CREATE INDEX IF NOT EXISTS ledger_entry ON ledger (database, entry);
      CREATE INDEX IF NOT EXISTS ledger_day ON ledger (database, book, holder, day, settled, cents)`);
  }

  /** Replaces what an entry moves; with no lines it moves nothing any more. */
  write(database: string, book: Book, entry: string, lines: readonly LedgerLine[]): void {
    const key = `${book}:${entry}`;
    this.#db.run('DELETE FROM ledger WHERE database = ? AND entry = ?', database, key);
    for (const { holder, day, amount, settled } of lines) {
      const values = [database, key, book, holder, day, Math.round(toCents(amount) * 100), Number(settled)];
      this.#db.run(
        'INSERT INTO ledger (database, entry, book, holder, day, cents, settled) VALUES (?, ?, ?, ?, ?, ?, ?)',
        ...values,
      );
    }
  }

  /** At the end of a day, of one account or, without a holder, of all together. */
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

  /** What accounts held when they were opened, if that was in the period: money that was there before it. */
  opened(database: string, from: Day, to: Day, holder?: number): number {
    const [filter, values] = holder === undefined ? ['', []] : [' AND holder = ?', [holder]];
    const sums = this.#db.one<Sums>(
      `SELECT ${SUMS} FROM ledger WHERE database = ? AND book = 'account'${filter} AND day BETWEEN ? AND ? AND entry GLOB 'account:opening-*'`,
      database,
      ...values,
      from,
      to,
    );
    return toBalance(sums).balance;
  }

  /** Of every account at the end of a day. */
  balances(database: string, book: Book, day: Day): Map<number, Balance> {
    const rows = this.#db.all<Sums & { holder: number }>(
      `SELECT holder, ${SUMS} FROM ledger WHERE database = ? AND book = ? AND day <= ? GROUP BY holder`,
      database,
      book,
      day,
    );
    return new Map(rows.map((row) => [row.holder, toBalance(row)]));
  }

  /** What moved on each day that saw a movement, the earliest first. */
  days(database: string, book: Book, from: Day, to: Day, holder?: number): (Balance & { day: Day })[] {
    const [filter, values] = holder === undefined ? ['', []] : [' AND holder = ?', [holder]];
    return this.#db
      .all<Sums & { day: Day }>(
        `SELECT day, ${SUMS} FROM ledger WHERE database = ? AND book = ?${filter} AND day BETWEEN ? AND ? GROUP BY day ORDER BY day`,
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
