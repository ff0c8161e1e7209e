import type { Database } from '#local/store/database';

/** A JSON value; null means that there is none. */
export type LiveValue = string | number | boolean | null | { [key: string]: LiveValue };

/**
 * A tree of small values, such as presence and counters, whose changes clients see at once. Only the leaves are stored.
 */
export class LiveValueStore {
  readonly #db: Database;
  readonly #listeners = new Set<(path: string) => void>();

  constructor(db: Database) {
    this.#db = db;
    db.exec('CREATE TABLE IF NOT EXISTS live_values (path TEXT PRIMARY KEY, value TEXT)');
  }

  get(path: string): LiveValue {
    const own = this.#db.one<{ value: string }>('SELECT value FROM live_values WHERE path = ?', path);
    if (own) return JSON.parse(own.value) as LiveValue;
    const rows = this.#db.all<{ path: string; value: string }>(
      'SELECT path, value FROM live_values WHERE path > ? AND path < ? ORDER BY path',
      `${path}/`,
      `${path}0`,
    );
    if (!rows.length) return null;
    const tree: Record<string, LiveValue> = Object.create(null);
    for (const row of rows) {
      const keys = row.path.slice(path.length + 1).split('/');
      let place = tree;
      for (const key of keys.slice(0, -1)) place = (place[key] ??= Object.create(null)) as Record<string, LiveValue>;
      place[keys.at(-1)!] = JSON.parse(row.value) as LiveValue;
    }
    return tree;
  }

  /** Replaces the value and everything below it; null removes it. */
  set(path: string, value: LiveValue): void {
    this.#db.transaction(() => {
      this.#db.run('DELETE FROM live_values WHERE path = ? OR (path > ? AND path < ?)', path, `${path}/`, `${path}0`);
      for (const parent of parents(path)) this.#db.run('DELETE FROM live_values WHERE path = ?', parent);
      this.#store(path, value);
      for (const listener of this.#listeners) listener(path);
    });
  }

  /** Changes only the given children. */
  update(path: string, values: Record<string, LiveValue>): void {
    this.#db.transaction(() => {
      for (const [key, value] of Object.entries(values)) this.set(`${path}/${key}`, value);
    });
  }

  /** Listeners run within the transaction of the write. */
  listen(listener: (path: string) => void): () => void {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  }

  #store(path: string, value: LiveValue): void {
    if (value === null) return;
    if (typeof value === 'object')
      for (const [key, child] of Object.entries(value)) this.#store(`${path}/${key}`, child);
    else this.#db.run('INSERT OR REPLACE INTO live_values (path, value) VALUES (?, ?)', path, JSON.stringify(value));
  }
}

function parents(path: string): string[] {
  const keys = path.split('/');
  return keys.slice(1).map((_, i) => keys.slice(0, i + 1).join('/'));
}
