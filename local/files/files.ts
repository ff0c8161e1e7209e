import { createHmac, randomBytes } from 'node:crypto';
import type { Database } from '#local/store/database';

export interface StoredFile {
  type: string;
  content: Buffer;
}

/** Creates the file with this name in a folder. Undefined if there is none. */
type WriteFile = (name: string) => StoredFile | undefined;

/** The path of a picture's small copy. */
const smallOf = (path: string): string => `${path}=small`;

/**
 * Uploaded files by their path. Browsers load pictures without a token, so each address contains a secret key. Anyone
 * with the address can read the file.
 */
export class Files {
  readonly #db: Database;
  readonly #secret: Buffer;
  readonly #written = new Map<string, WriteFile>();

  constructor(db: Database) {
    this.#db = db;
    db.exec('CREATE TABLE IF NOT EXISTS files (path TEXT PRIMARY KEY, type TEXT, content BLOB, version INTEGER)');
    db.run('INSERT OR IGNORE INTO secrets (name, value) VALUES (?, ?)', 'files', randomBytes(32));
    this.#secret = Buffer.from(
      db.one<{ value: Uint8Array }>('SELECT value FROM secrets WHERE name = ?', 'files')!.value,
    );
  }

  /** Stores the file and returns its address. */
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

  /**
   * Creates the files of a folder each time they are opened, so that customers who keep the address of an invoice see
   * its state of today. Files that were stored there before aren't shown any more.
   */
  writeOnOpening(folder: string, write: WriteFile): void {
    this.#written.set(folder, write);
  }

  /** The address of a file that is created when it is opened. */
  addressOf(path: string): string {
    return `/files/${path}?key=${this.#key(path)}`;
  }

  /** Stores the small copy of a picture, for requests that specify a size. */
  putSmall(path: string, type: string, content: Buffer): void {
    this.put(smallOf(path), type, content);
  }

  /** Returns the small copy with `small`, if there is one. */
  get(path: string, key: string, small = false): StoredFile | undefined {
    if (key !== this.#key(path)) return undefined;
    const [folder = '', ...name] = path.split('/');
    const write = this.#written.get(folder);
    if (write) return write(name.join('/'));
    const read = (place: string): { type: string; content: Uint8Array } | undefined =>
      this.#db.one('SELECT type, content FROM files WHERE path = ?', place);
    const row = (small && read(smallOf(path))) || read(path);
    return row && { type: row.type, content: Buffer.from(row.content) };
  }

  remove(path: string): void {
    this.#db.run('DELETE FROM files WHERE path IN (?, ?)', path, smallOf(path));
  }

  #key(path: string): string {
    return createHmac('sha256', this.#secret).update(path).digest('base64url').slice(0, 24);
  }
}
