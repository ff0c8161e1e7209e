/*
 * Runs the database wrapper against real SQLite, in memory for the transaction tests and in a
 * temporary folder for the lock. `numbers` gives each transaction test a fresh table, so rows
 * can't leak between them.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { Database } from './database.ts';
import { storageFault } from './log-fault.ts';

function numbers(): { db: Database; add: (value: number) => void; stored: () => number[] } {
  const db = new Database(':memory:');
  db.exec('CREATE TABLE numbers (value INTEGER)');
  return {
    db,
    add: (value) => void db.run('INSERT INTO numbers VALUES (?)', value),
    stored: () => db.all<{ value: number }>('SELECT value FROM numbers').map(({ value }) => value),
  };
}

it('undoes a failed inner transaction, and runs only the callbacks of stored ones', () => {
  const { db, add, stored } = numbers();
  const told: number[][] = [];
  // Reads the table when the callback runs, so each entry shows both whose callback ran and what
  // was stored by then.
  const tell = (value: number): void => db.afterCommit(() => void told.push([value, ...stored()]));
  const log = vi.spyOn(console, 'error').mockReturnValue();
  db.transaction(() => {
    db.forEach([1, 2, 3], (value) => {
      add(value);
      tell(value);
      if (value === 2) throw new Error('no 2');
    });
    expect(told).toEqual([]);
  });
  // The row and the callback of 2 are both gone. The callback of 1 already sees 3, because both
  // waited for the outer commit.
  expect(told).toEqual([
    [1, 1, 3],
    [3, 1, 3],
  ]);
  expect(log).toHaveBeenCalledOnce();
  log.mockRestore();
});

it('refuses asynchronous work', () => {
  const { db, add, stored } = numbers();
  const later = async (): Promise<void> => {
    add(1);
    await Promise.resolve();
  };
  // The insert runs before the first await, so the row exists when the promise is noticed and has
  // to be rolled back.
  expect(() => db.transaction(later)).toThrow('Await first');
  expect(stored()).toEqual([]);
});

it('opens a data folder only once at a time, and names it', () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'kavori-store-'));
  const first = new Database(folder);
  let fault: unknown;
  try {
    new Database(folder);
  } catch (error) {
    fault = error;
  }
  expect(storageFault(fault)).toContain(folder);
  // Closing releases the exclusive lock, without which the next opening would fail like the
  // second.
  first.close();
  new Database(folder).close();
  rmSync(folder, { recursive: true });
});
