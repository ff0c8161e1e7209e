import { mkdirSync } from 'node:fs';
import path from 'node:path';
import { DatabaseSync, type SQLInputValue } from 'node:sqlite';
import { FolderInUse, isBusy, logFault } from './log-fault.ts';

/** The SQLite database of the local services. Caches prepared statements. */
export class Database {
  readonly #sqlite: DatabaseSync;
  readonly #statements = new Map<string, ReturnType<DatabaseSync['prepare']>>();
  readonly #afterCommit: (() => void)[] = [];

  constructor(folder: string | ':memory:') {
    if (folder !== ':memory:') mkdirSync(folder, { recursive: true });
    this.#sqlite = new DatabaseSync(folder === ':memory:' ? folder : path.join(folder, 'kavori.sqlite'));
    try {
      // Two processes would both do the daily work, and bill rents twice. So lock the file, but give a process that is
      // about to end some time.
      this.#sqlite.exec('PRAGMA busy_timeout = 2000; PRAGMA locking_mode = EXCLUSIVE; PRAGMA journal_mode = WAL');
    } catch (error) {
      this.#sqlite.close();
      throw isBusy(error) ? new FolderInUse(path.resolve(folder)) : error;
    }
    // After a power cut, the last transactions may be missing, but the file isn't damaged.
    this.#sqlite.exec('PRAGMA synchronous = NORMAL');
  }

  exec(sql: string): void {
    this.#sqlite.exec(sql);
  }

  all<T>(sql: string, ...values: SQLInputValue[]): T[] {
    return this.#statement(sql).all(...values) as T[];
  }

  one<T>(sql: string, ...values: SQLInputValue[]): T | undefined {
    return this.#statement(sql).get(...values) as T | undefined;
  }

  run(sql: string, ...values: SQLInputValue[]): { changes: number; lastId: number } {
    const result = this.#statement(sql).run(...values);
    return { changes: Number(result.changes), lastId: Number(result.lastInsertRowid) };
  }

  /** Stores all changes of `work`, or none if it throws. Nested transactions are stored together with the outer one. */
  transaction<T>(work: () => T): T {
    const inner = this.#sqlite.isTransaction;
    const waiting = this.#afterCommit.length;
    this.run(inner ? 'SAVEPOINT inner_work' : 'BEGIN IMMEDIATE');
    let result: T;
    try {
      result = work();
      if (result instanceof Promise)
        throw new Error('A transaction ends before the first await. Await first, then write.');
      this.run(inner ? 'RELEASE inner_work' : 'COMMIT');
    } catch (error) {
      // If the disk is full, SQLite has already ended the transaction.
      if (this.#sqlite.isTransaction)
        this.#sqlite.exec(inner ? 'ROLLBACK TO inner_work; RELEASE inner_work' : 'ROLLBACK');
      this.#afterCommit.length = waiting;
      throw error;
    }
    if (!inner) for (const tell of this.#afterCommit.splice(0)) tell();
    return result;
  }

  /** Runs `work` for each record in a transaction of its own. Logs and undoes those that fail, and continues. */
  forEach<T>(records: readonly T[], work: (record: T) => void): void {
    const inner = this.#sqlite.isTransaction;
    for (const record of records)
      try {
        this.transaction(() => work(record));
      } catch (error) {
        if (inner && !this.#sqlite.isTransaction) throw error;
        logFault(error);
      }
  }

  /** Runs `tell` after the transaction was stored, and not at all if it is undone. For messages to clients. */
  afterCommit(tell: () => void): void {
    if (this.#sqlite.isTransaction) this.#afterCommit.push(tell);
    else tell();
  }

  close(): void {
    this.#statements.clear();
    this.#sqlite.close();
  }

  #statement(sql: string): ReturnType<DatabaseSync['prepare']> {
    let statement = this.#statements.get(sql);
    if (!statement) this.#statements.set(sql, (statement = this.#sqlite.prepare(sql)));
    return statement;
  }
}
