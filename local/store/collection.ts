import { toCents } from '#core/money/money';
import { searchWords } from '#core/texts/search-words';
import { conditionParts, type Conditions, joined, listEntry, type Part, type Value } from './conditions.ts';
import type { Database } from './database.ts';

/** The fields of all records: the key, and the short code that users see. */
export interface Stored {
  db_id: number;
  code: string;
}

export interface CollectionDefinition<T> {
  /** The kind of record, such as "contact". Used in the names of the tables. */
  name: string;
  /** The values by which lists filter and sort, computed at every write. */
  columns?: Record<string, (record: T) => Value | boolean | readonly string[] | undefined>;
  /**
   * The indexes for sorted lists, each a list of columns. The key is added at the end. Columns after an explicit 'db_id'
   * don't sort: they let filters and sums do without reading the records.
   */
  orders?: string[][];
  /** The texts that a search finds. It compares the beginnings of words, and ignores accents and case. */
  words?: (record: T) => (string | null | undefined)[];
  /** Adds what every stored record has, such as the keys of its lines. */
  prepare?: (record: T) => T;
  /** Fills in empty fields that follow from others. They are stored empty, so that they go on following. */
  complete?: (record: T) => T;
}

export interface SearchAmong {
  words: string;
  where?: Conditions | undefined;
}

export interface ListQuery {
  where?: Conditions;
  /** At least one of these must fit, too. */
  either?: Conditions[];
  /** All words must match. Of several searches, one must match, each with its own conditions. */
  search?: string | readonly (string | SearchAmong)[];
  order?: string[];
  descending?: boolean;
  /** The cursor of the previous page. */
  cursor?: string;
  limit?: number;
}

export interface Page<T> {
  rows: T[];
  /** Empty on the last page. */
  cursor: string;
  count: number;
}

/** `before` is missing for new records. */
type Follower<T> = (database: string, record: T, before?: T) => void;

interface Row {
  db_id: number;
  data: string;
}

/**
 * The records of one kind, for all agencies. Records are stored as JSON, with indexed columns for filters and orders.
 * A page continues after the last row of the previous one, so that new rows don't cause skipped or repeated ones.
 */
export class Collection<T extends Stored> {
  readonly name: string;
  readonly #db: Database;
  readonly #definition: CollectionDefinition<T>;
  readonly #table: string;
  readonly #columns: string[];
  readonly #followers: Follower<T>[] = [];

  constructor(db: Database, definition: CollectionDefinition<T>) {
    this.#db = db;
    this.#definition = definition;
    this.name = definition.name;
    this.#table = `records_${definition.name}`;
    this.#columns = Object.keys(definition.columns ?? {});
    this.#prepareTables();
  }

  /** Calls `follow` with every record that is inserted or updated, within the same transaction. */
  whenStored(follow: Follower<T>): void {
    this.#followers.push(follow);
  }

  get(database: string, id: number | string): T | undefined {
    const record = this.#stored(database, id);
    return record && this.#complete(record);
  }

  byCode(database: string, code: string | number): T | undefined {
    return this.#read(
      this.#db.one<Row>(
        `SELECT db_id, data FROM ${this.#table} WHERE database = ? AND code = ?`,
        database,
        String(code),
      ),
    );
  }

  /** Inserts a record with a new key, and with the agency's next code unless it has one. */
  insert(database: string, record: Omit<T, 'db_id' | 'code'> & { code?: string }): T {
    return this.#db.transaction(() => {
      const code = record.code ?? this.#nextCode(database);
      const kept = this.#prepare({ ...record, code } as T);
      const stored = this.#complete(kept);
      const { lastId } = this.#db.run(
        `INSERT INTO ${this.#table} (database, code, data${this.#columns.map((c) => `, "${c}"`).join('')})
         VALUES (?, ?, ?${', ?'.repeat(this.#columns.length)})`,
        database,
        code,
        JSON.stringify(kept),
        ...this.#columnValues(stored),
      );
      stored.db_id = lastId;
      this.#writeWords(database, stored);
      for (const follow of this.#followers) follow(database, stored);
      return stored;
    });
  }

  /** Changes only the given fields. */
  update(database: string, id: number | string, changes: Partial<T>): T | undefined {
    return this.#db.transaction(() => {
      const known = this.#stored(database, id);
      if (!known) return undefined;
      const kept = this.#prepare({ ...known, ...changes, db_id: known.db_id, code: known.code });
      const [before, after] = [this.#complete(known), this.#complete(kept)];
      this.#db.run(
        `UPDATE ${this.#table} SET data = ?${this.#columns.map((c) => `, "${c}" = ?`).join('')} WHERE db_id = ?`,
        JSON.stringify(kept),
        ...this.#columnValues(after),
        before.db_id,
      );
      this.#writeWords(database, after);
      for (const follow of this.#followers) follow(database, after, before);
      return after;
    });
  }

  /** Changes the code of a record. The caller checks that the code is free. */
  recode(database: string, id: number | string, code: string): T | undefined {
    const record = this.#stored(database, id);
    if (!record) return undefined;
    this.#db.run(
      `UPDATE ${this.#table} SET code = ?, data = ? WHERE db_id = ?`,
      code,
      JSON.stringify({ ...record, code }),
      record.db_id,
    );
    return this.update(database, id, {});
  }

  remove(database: string, id: number | string): boolean {
    return this.#db.transaction(() => {
      this.#db.run(`DELETE FROM ${this.#table}_words WHERE db_id = ?`, Number(id));
      return (
        this.#db.run(`DELETE FROM ${this.#table} WHERE database = ? AND db_id = ?`, database, Number(id)).changes > 0
      );
    });
  }

  /**
   * Restores an earlier state of a record. A deleted record gets its old key, because others refer to it. It also gets
   * its old code, unless another record has it now.
   */
  putBack(database: string, state: T): T {
    const { db_id, code, ...content } = state;
    return this.#db.transaction(() => {
      if (this.get(database, db_id)) return this.update(database, db_id, content as Partial<T>)!;
      const inserted = this.insert(database, {
        ...content,
        ...(!this.byCode(database, code) && { code }),
      } as T);
      for (const table of [this.#table, `${this.#table}_words`])
        this.#db.run(`UPDATE ${table} SET db_id = ? WHERE db_id = ?`, db_id, inserted.db_id);
      return this.get(database, db_id)!;
    });
  }

  /** Returns all matching records. Use `page` for lists that grow. */
  all(
    database: string,
    where: Conditions = {},
    order: string[] = [],
    query: Pick<ListQuery, 'search' | 'either'> = {},
  ): T[] {
    const filter = this.#filter(database, { ...query, where });
    const by = [...order, 'db_id'].map((column) => this.#quoted(column)).join(', ');
    return this.#db
      .all<Row>(`SELECT db_id, data FROM ${this.#table} r WHERE ${filter.sql} ORDER BY ${by}`, ...filter.values)
      .map((row) => this.#read(row)!);
  }

  count(database: string, where: Conditions = {}, query: Pick<ListQuery, 'search' | 'either'> = {}): number {
    const filter = this.#filter(database, { ...query, where });
    return this.#db.one<{ n: number }>(
      `SELECT COUNT(*) AS n FROM ${this.#table} r WHERE ${filter.sql}`,
      ...filter.values,
    )!.n;
  }

  /** The total of a column with amounts of money. */
  sum(database: string, column: string, query: Pick<ListQuery, 'where' | 'search' | 'either'> = {}): number {
    const filter = this.#filter(database, query);
    const sql = `SELECT SUM(${this.#quoted(column)}) AS total FROM ${this.#table} r WHERE ${filter.sql}`;
    return toCents(this.#db.one<{ total: number | null }>(sql, ...filter.values)!.total ?? 0);
  }

  /** The distinct values of a column, or the distinct entries if it contains lists. */
  distinct(database: string, column: string, where: Conditions = {}, query: Pick<ListQuery, 'either'> = {}): string[] {
    const filter = this.#filter(database, { ...query, where });
    const sql = `SELECT DISTINCT ${this.#quoted(column)} AS value FROM ${this.#table} r WHERE ${filter.sql}`;
    const values = this.#db
      .all<{ value: Value }>(sql, ...filter.values)
      .flatMap(({ value }) => String(value).split('|'));
    return [...new Set(values)].filter(Boolean);
  }

  /** The values of one column by the records' keys, without parsing the records. */
  column(database: string, column: string, where: Conditions = {}): Map<number, Value> {
    const filter = this.#filter(database, { where });
    const sql = `SELECT db_id, ${this.#quoted(column)} AS value FROM ${this.#table} r WHERE ${filter.sql} ORDER BY db_id`;
    const rows = this.#db.all<{ db_id: number; value: Value }>(sql, ...filter.values);
    return new Map(rows.map(({ db_id, value }) => [db_id, value]));
  }

  page(database: string, query: ListQuery = {}): Page<T> {
    const limit = Math.min(Math.max(Math.trunc(query.limit ?? 50) || 50, 1), 500);
    const order = [...(query.order ?? []), 'db_id'];
    const filter = this.#filter(database, query);
    const sql = [filter.sql];
    const values = [...filter.values];
    const after = readCursor(query.cursor, order.length);
    if (after) {
      // SQLite compares row values column by column, so this finds exactly the rows after the last one.
      sql.push(
        `(${order.map((c) => this.#quoted(c)).join(', ')}) ${query.descending ? '<' : '>'} (${order.map(() => '?').join(', ')})`,
      );
      values.push(...after);
    }
    const direction = query.descending ? 'DESC' : 'ASC';
    const rows = this.#db.all<Row & Record<string, Value>>(
      `SELECT db_id, data${order.map((c, i) => `, ${this.#quoted(c)} AS sort_${i}`).join('')} FROM ${this.#table} r
       WHERE ${sql.join(' AND ')} ORDER BY ${order.map((c) => `${this.#quoted(c)} ${direction}`).join(', ')} LIMIT ${limit + 1}`,
      ...values,
    );
    const more = rows.length > limit;
    const shown = more ? rows.slice(0, limit) : rows;
    const last = shown.at(-1);
    return {
      rows: shown.map((row) => this.#read(row)!),
      cursor: more && last ? writeCursor(order.map((_, i) => last[`sort_${i}`] ?? '')) : '',
      count: this.count(database, query.where, query),
    };
  }

  #stored(database: string, id: number | string): T | undefined {
    const row = this.#db.one<Row>(
      `SELECT db_id, data FROM ${this.#table} WHERE database = ? AND db_id = ?`,
      database,
      Number(id),
    );
    return row && this.#parsed(row);
  }

  #parsed({ data, db_id }: Row): T {
    return { ...(JSON.parse(data) as T), db_id };
  }

  #read(row: Row | undefined): T | undefined {
    return row && this.#complete(this.#parsed(row));
  }

  #prepare(record: T): T {
    return this.#definition.prepare?.(record) ?? record;
  }

  #complete(record: T): T {
    return this.#definition.complete?.(record) ?? record;
  }

  #nextCode(database: string): string {
    this.#db.run('INSERT OR IGNORE INTO codes (database, kind, last) VALUES (?, ?, 0)', database, this.name);
    const { last } = this.#db.one<{ last: number }>(
      'UPDATE codes SET last = last + 1 WHERE database = ? AND kind = ? RETURNING last',
      database,
      this.name,
    )!;
    // Skip codes that users have entered themselves.
    return this.byCode(database, last) ? this.#nextCode(database) : String(last);
  }

  #columnValues(record: T): Value[] {
    return this.#columns.map((column) => {
      const value = this.#definition.columns![column]!(record);
      if (Array.isArray(value)) return value.map(listEntry).join('');
      return typeof value === 'boolean' ? Number(value) : ((value as Value | undefined) ?? '');
    });
  }

  #writeWords(database: string, record: T): void {
    if (!this.#definition.words) return;
    this.#db.run(`DELETE FROM ${this.#table}_words WHERE db_id = ?`, record.db_id);
    const words = new Set(this.#definition.words(record).flatMap((text) => searchWords(text ?? '')));
    for (const word of words)
      this.#db.run(
        `INSERT INTO ${this.#table}_words (database, word, db_id) VALUES (?, ?, ?)`,
        database,
        word,
        record.db_id,
      );
  }

  #filter(database: string, { where = {}, either, search }: ListQuery): { sql: string; values: Value[] } {
    const parts: Part[] = [{ sql: 'r.database = ?', values: [database] }, ...this.#conditions(where)];
    if (either) {
      const groups = either.map((group) => joined(this.#conditions(group), ' AND ', '1'));
      parts.push(joined(groups, ' OR ', '0'));
    }
    const found = [search ?? ''].flat().map((one) => {
      const { words, where: among = {} }: SearchAmong = typeof one === 'string' ? { words: one } : one;
      return joined([...this.#conditions(among), ...this.#wordParts(database, words)], ' AND ', '1');
    });
    return joined([...parts, found.length === 1 ? found[0]! : this.#anyOf(found)], ' AND ', '1');
  }

  /** Matches any of the parts. A UNION, because SQLite uses no index for the OR and reads the whole table. */
  #anyOf(parts: readonly Part[]): Part {
    const each = parts.map(({ sql, values }) => ({ sql: `SELECT r.db_id FROM ${this.#table} r WHERE ${sql}`, values }));
    const { sql, values } = joined(each, ' UNION ', '');
    return { sql: `r.db_id IN ${sql || '()'}`, values };
  }

  #wordParts(database: string, text: string): Part[] {
    return searchWords(text).map((word) => ({
      sql: `r.db_id IN (SELECT db_id FROM ${this.#table}_words WHERE database = ? AND word >= ? AND word < ?)`,
      values: [database, word, `${word}\u{10ffff}`],
    }));
  }

  #conditions(where: Conditions): Part[] {
    return Object.entries(where).flatMap(([column, condition]) =>
      condition === undefined ? [] : conditionParts(this.#quoted(column), condition),
    );
  }

  /** Accepts only columns of the definition, so that requests can't inject SQL. */
  #quoted(column: string): string {
    if (column !== 'db_id' && column !== 'code' && !this.#columns.includes(column))
      throw new Error(`${this.name} has no column ${column}`);
    return `r."${column}"`;
  }

  /** Creates the tables, or rebuilds them from the stored records after the definition has changed. */
  #prepareTables(): void {
    const { orders = [], columns = {}, words } = this.#definition;
    const shape = JSON.stringify([
      Object.entries(columns).map(([name, read]) => [name, String(read)]),
      orders,
      String(words),
    ]);
    this.#db
      .exec(`CREATE TABLE IF NOT EXISTS codes (database TEXT, kind TEXT, last INTEGER, PRIMARY KEY (database, kind));
                   CREATE TABLE IF NOT EXISTS shapes (name TEXT PRIMARY KEY, shape TEXT)`);
    if (this.#db.one<{ shape: string }>('SELECT shape FROM shapes WHERE name = ?', this.name)?.shape === shape) return;
    this.#db.transaction(() => {
      const exists = this.#db.one('SELECT 1 FROM sqlite_master WHERE name = ?', this.#table);
      const old = exists
        ? this.#db.all<Row & { database: string; code: string }>(
            `SELECT database, db_id, code, data FROM ${this.#table}`,
          )
        : [];
      const lastKey = exists
        ? this.#db.one<{ seq: number }>('SELECT seq FROM sqlite_sequence WHERE name = ?', this.#table)
        : undefined;
      this.#db.exec(`DROP TABLE IF EXISTS ${this.#table}; DROP TABLE IF EXISTS ${this.#table}_words;
        CREATE TABLE ${this.#table} (database TEXT NOT NULL, db_id INTEGER PRIMARY KEY AUTOINCREMENT, code TEXT NOT NULL, data TEXT NOT NULL
          ${this.#columns.map((c) => `, "${c}"`).join('')});
        CREATE INDEX ${this.#table}_code ON ${this.#table} (database, code);
        CREATE TABLE ${this.#table}_words (database TEXT, word TEXT, db_id INTEGER);
        CREATE INDEX ${this.#table}_words_word ON ${this.#table}_words (database, word);
        CREATE INDEX ${this.#table}_words_id ON ${this.#table}_words (db_id)`);
      orders.forEach((order, i) =>
        this.#db.exec(
          `CREATE INDEX ${this.#table}_order_${i} ON ${this.#table} (database, ${[...order, 'db_id'].map((c) => `"${c}"`).join(', ')})`,
        ),
      );
      for (const row of old) {
        const record = this.#read(row)!;
        this.#db.run(
          `INSERT INTO ${this.#table} (database, db_id, code, data${this.#columns.map((c) => `, "${c}"`).join('')}) VALUES (?, ?, ?, ?${', ?'.repeat(this.#columns.length)})`,
          row.database,
          row.db_id,
          row.code,
          row.data,
          ...this.#columnValues(record),
        );
        this.#writeWords(row.database, record);
      }
      if (lastKey) {
        // New records must not get the keys of deleted ones.
        this.#db.run('DELETE FROM sqlite_sequence WHERE name = ?', this.#table);
        this.#db.run('INSERT INTO sqlite_sequence (name, seq) VALUES (?, ?)', this.#table, lastKey.seq);
      }
      this.#db.run('INSERT OR REPLACE INTO shapes (name, shape) VALUES (?, ?)', this.name, shape);
    });
  }
}

/** The cursor for the rows after these values of the order's columns. */
export function writeCursor(values: Value[]): string {
  return Buffer.from(JSON.stringify(values)).toString('base64url');
}

export function readCursor(cursor: string | undefined, length: number): Value[] | undefined {
  if (!cursor) return undefined;
  try {
    const values: unknown = JSON.parse(Buffer.from(cursor, 'base64url').toString());
    const fits =
      Array.isArray(values) &&
      values.length === length &&
      values.every((v) => typeof v === 'string' || typeof v === 'number');
    return fits ? (values as Value[]) : undefined;
  } catch {
    return undefined; // an invalid cursor reads the first page
  }
}
