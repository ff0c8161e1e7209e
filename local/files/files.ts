import { createHmac, randomBytes } from 'node:crypto';
import type { Database } from '#local/store/database';

export interface StoredFile {
  type: string;
  content: Buffer;
}

/**
 * Uploaded files under their path. Pictures are shown by plain addresses, so an address carries a
 * key that can't be guessed; whoever was given the address may read the file.
 */
export class Files {
  readonly #db: Database;
  readonly #secret: Buffer;

  constructor(db: Database) {
    this.#db = db;
    db.exec('CREATE TABLE IF NOT EXISTS files (path TEXT PRIMARY KEY, type TEXT, content BLOB, version INTEGER)');
    db.run('INSERT OR IGNORE INTO secrets (name, value) VALUES (?, ?)', 'files', randomBytes(32));
    this.#secret = Buffer.from(
      db.one<{ value: Uint8Array }>('SELECT value FROM secrets WHERE name = ?', 'files')!.value,
    );
  }

  /** Stores the file and gives its address. */
  put(path: string, type: string, content: Buffer): string {
    const version =
      (this.#db.one<{ version: number }>('SELECT version FROM files WHERE path = ?', path)?.version ?? 0) + 1;
    this.#db.run(
      'INSERT OR REPLACE INTO files (path, type, content, version) VALUES (?, ?, ?, ?)',
      path,
      type,
      content,
      version,
    );
    return `/files/${path}?key=${this.#key(path)}&v=${version}`;
  }

  get(path: string, key: string): StoredFile | undefined {
    if (key !== this.#key(path)) return undefined;
    const row = this.#db.one<{ type: string; content: Uint8Array }>(
      'SELECT type, content FROM files WHERE path = ?',
      path,
    );
    return row && { type: row.type, content: Buffer.from(row.content) };
  }

  remove(path: string): void {
    this.#db.run('DELETE FROM files WHERE path = ?', path);
  }

  #key(path: string): string {
    return createHmac('sha256', this.#secret).update(path).digest('base64url').slice(0, 24);
  }
}
