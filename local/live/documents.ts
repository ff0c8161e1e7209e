/*
 * Keeps JSON documents by collection and id in one SQLite table and tells listeners about changes.
 * `set` and `update` share one write path, which reads the old data, computes the new data and
 * stores it whole; `delete` removes the row itself. Both end by calling the listeners
 * synchronously with the data before and after. `find` filters in memory, while `latest` selects
 * by the `date` field in SQL.
 */
import { randomUUID } from 'node:crypto';
import { reachesPrototype } from '#local/rest/json';
import type { Database } from '#local/store/database';

export type Data = Record<string, unknown>;

export interface DocumentWrite {
  collection: string;
  id: string;
  /** Undefined for a new document. */
  before?: Data;
  /** Undefined for a deleted document. */
  after?: Data;
}

/** The required values of fields. Dots in a name reach nested fields. */
export type DocumentConditions = Record<string, unknown>;

/** Collections of JSON documents. Listeners run within the transaction of the write. */
export class Documents {
  readonly #db: Database;
  readonly #listeners = new Set<(change: DocumentWrite) => void>();

  constructor(db: Database) {
    this.#db = db;
    db.exec('CREATE TABLE IF NOT EXISTS documents (collection TEXT, id TEXT, data TEXT, PRIMARY KEY (collection, id))');
    // SQLite uses an index on an expression only if the query has the same expression, so `latest`
    // must keep this spelling of `json_extract`.
    db.exec("CREATE INDEX IF NOT EXISTS documents_date ON documents (collection, json_extract(data, '$.date'), id)");
  }

  get<T extends object = Data>(collection: string, id: string): T | undefined {
    const row = this.#db.one<{ data: string }>(
      'SELECT data FROM documents WHERE collection = ? AND id = ?',
      collection,
      id,
    );
    return row && (JSON.parse(row.data) as T);
  }

  /**
   * Reads and parses the whole collection before it filters, so the cost grows with the collection
   * and not with the result.
   */
  find<T extends object = Data>(collection: string, conditions: DocumentConditions = {}): { id: string; data: T }[] {
    return this.#db
      .all<{ id: string; data: string }>('SELECT id, data FROM documents WHERE collection = ?', collection)
      .map((row) => ({ id: row.id, data: JSON.parse(row.data) as T }))
      .filter((document) => matches(document.data as Data, conditions));
  }

  /** The latest documents before a date. Returns more than `count` if the last ones have the same date. */
  latest<T extends object = Data>(collection: string, count: number, before = '~'): { id: string; data: T }[] {
    // The default `~` sorts after digits, so it admits all ISO dates. Documents without a date are
    // left out, because a comparison with NULL isn't true.
    const earlier = "FROM documents WHERE collection = ? AND json_extract(data, '$.date') < ?";
    // Finds the date of the last document that fits in `count`. The second query takes everything
    // from that date on, which completes the group. If fewer documents are left, there is no such
    // row, and the empty string admits them all.
    const last = this.#db.one<{ date: string }>(
      `SELECT json_extract(data, '$.date') AS date ${earlier} ORDER BY json_extract(data, '$.date') DESC LIMIT 1 OFFSET ?`,
      collection,
      before,
      count - 1,
    );
    return this.#db
      .all<{ id: string; data: string }>(
        `SELECT id, data ${earlier} AND json_extract(data, '$.date') >= ? ORDER BY json_extract(data, '$.date') DESC, id DESC`,
        collection,
        before,
        last?.date ?? '',
      )
      .map((row) => ({ id: row.id, data: JSON.parse(row.data) as T }));
  }

  set(collection: string, id: string, data: object): void {
    this.#write(collection, id, () => data as Data);
  }

  /** Changes only the given fields. Dots in a name reach nested fields. */
  update(collection: string, id: string, changes: object): void {
    // Updating a document that doesn't exist creates it from the changes.
    this.#write(collection, id, (before) => merge(before ?? {}, changes as Data));
  }

  delete(collection: string, id: string): void {
    const before = this.get(collection, id);
    if (!before) return;
    this.#db.run('DELETE FROM documents WHERE collection = ? AND id = ?', collection, id);
    this.#tell({ collection, id, before });
  }

  newId(): string {
    return randomUUID();
  }

  /**
   * Returns a function that removes the listener. Adding the same function twice still calls it
   * once.
   */
  listen(listener: (change: DocumentWrite) => void): () => void {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  }

  #write(collection: string, id: string, change: (before: Data | undefined) => Data): void {
    const before = this.get(collection, id);
    const after = change(before);
    this.#db.run(
      'INSERT OR REPLACE INTO documents (collection, id, data) VALUES (?, ?, ?)',
      collection,
      id,
      JSON.stringify(after),
    );
    // Listeners run after the row is written, and an error in one of them reaches the caller.
    // `before` is left out for a new document.
    this.#tell({ collection, id, after, ...(before && { before }) });
  }

  #tell(change: DocumentWrite): void {
    for (const listener of this.#listeners) listener(change);
  }
}

/**
 * Values are compared with `===`, so objects and arrays in a condition don't match by content.
 * Empty conditions match each existing document.
 */
export function matches(data: Data | undefined, conditions: DocumentConditions): boolean {
  return !!data && Object.entries(conditions).every(([name, value]) => read(data, name) === value);
}

function read(data: Data, name: string): unknown {
  return name.split('.').reduce<unknown>((value, key) => (value as Data | undefined)?.[key], data);
}

/**
 * Works on a copy, so `before` still shows listeners the old state. Changing `a.c` to 2 in `{ a: {
 * b: 1 } }` gives `{ a: { b: 1, c: 2 } }`.
 */
export function merge(before: Data, changes: Data): Data {
  const after = structuredClone(before);
  for (const [name, value] of Object.entries(changes)) {
    if (reachesPrototype(name)) continue;
    const keys = name.split('.');
    let place = after;
    for (const key of keys.slice(0, -1)) {
      const next = place[key];
      // A missing level, or one that holds a plain value or null, is replaced by an empty object
      // so that the path can continue.
      place = (place[key] = next !== null && typeof next === 'object' ? next : {}) as Data;
    }
    place[keys.at(-1)!] = value;
  }
  return after;
}
