import { createCipheriv, createDecipheriv, createHash, randomBytes } from 'node:crypto';
import { EDITION_HEADER, KEY_HEADER } from '#core/requests/idempotency';
import type { Database } from '#local/store/database';
import type { Call } from './api.ts';

const KEPT_FOR = 24 * 60 * 60 * 1000;

/** Answers a repeated write with the reply to the first one, without running it again. Refusals aren't stored. */
export class WrittenOnce {
  readonly #db: Database;

  constructor(db: Database) {
    this.#db = db;
    db.exec(`CREATE TABLE IF NOT EXISTS written_once (key TEXT PRIMARY KEY, edition TEXT, reply BLOB, at INTEGER);
      CREATE INDEX IF NOT EXISTS written_once_at ON written_once (at)`);
  }

  /** Call this in the request's transaction, so that the key is stored together with the changes. */
  run(call: Call, write: (call: Call) => unknown): unknown {
    const { headers, method, url } = call.request;
    if (method !== 'POST' || !headers[KEY_HEADER]) return write(call);
    const key = JSON.stringify([call.user.uid, call.database, url, headers[KEY_HEADER]]);
    const edition = String(call.request.headers[EDITION_HEADER] ?? '0');
    const name = digest('name', key).toString('hex');
    const first = this.#db.one<{ edition: string; reply: Uint8Array }>(
      'SELECT * FROM written_once WHERE key = ?',
      name,
    );
    if (first) {
      const reply: unknown = JSON.parse(unseal(first.reply, key));
      if (first.edition === edition || madeRecord(call, reply)) {
        call.reply.header(EDITION_HEADER, first.edition);
        return reply;
      }
    }
    const reply = write(call);
    if (Buffer.isBuffer(reply) || typeof reply === 'string') return reply;
    const now = Date.now();
    this.#db.run('DELETE FROM written_once WHERE at < ?', now - KEPT_FOR);
    this.#db.run(
      'REPLACE INTO written_once VALUES (?, ?, ?, ?)',
      name,
      edition,
      seal(JSON.stringify(reply ?? {}), key),
      now,
    );
    return reply;
  }
}

/** Whether the request has created a record. Such a write isn't run again, even if the form was edited in between. */
function madeRecord({ request }: Call, reply: unknown): boolean {
  const atOwnPath = /\/:\w+$/.test(request.routeOptions.url ?? '');
  return !atOwnPath && [reply].flat().some((record) => ['db_id', 'db_key', 'id'].some((key) => key in Object(record)));
}

const digest = (purpose: string, key: string): Buffer => createHash('sha256').update(`${purpose} ${key}`).digest();

/** Encrypts a reply, which may contain a secret, with the request's idempotency key. The key itself isn't stored. */
function seal(text: string, key: string): Buffer {
  const nonce = randomBytes(12);
  const cipher = createCipheriv('aes-256-gcm', digest('seal', key), nonce);
  const sealed = Buffer.concat([cipher.update(text), cipher.final()]);
  return Buffer.concat([nonce, cipher.getAuthTag(), sealed]);
}

function unseal(stored: Uint8Array, key: string): string {
  const cipher = createDecipheriv('aes-256-gcm', digest('seal', key), stored.subarray(0, 12));
  cipher.setAuthTag(stored.subarray(12, 28));
  return Buffer.concat([cipher.update(stored.subarray(28)), cipher.final()]).toString();
}
