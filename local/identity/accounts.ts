import { createHash, createHmac, randomBytes, randomUUID, scryptSync, timingSafeEqual } from 'node:crypto';
import type { Database } from '#local/store/database';
import { refuse } from '#local/refusal';

export interface Account {
  uid: string;
  email: string;
}

/** The result of a sign-in: a short-lived token for requests and a long-lived one to renew it. */
export interface Tokens extends Account {
  idToken: string;
  refreshToken: string;
  /** In seconds. */
  expiresIn: number;
}

const TOKEN_LIFE = 3600;
const RESET_LIFE = 3600;

/** Sign-ins with their passwords, as scrypt hashes, and tokens. */
export class Accounts {
  readonly #db: Database;
  readonly #secret: Buffer;

  constructor(db: Database) {
    this.#db = db;
    db.exec(`CREATE TABLE IF NOT EXISTS accounts (uid TEXT PRIMARY KEY, email TEXT UNIQUE, salt BLOB, hash BLOB);
             CREATE TABLE IF NOT EXISTS sessions (token_hash TEXT PRIMARY KEY, uid TEXT);
             CREATE TABLE IF NOT EXISTS password_resets (code_hash TEXT PRIMARY KEY, uid TEXT, expires INTEGER);
             CREATE TABLE IF NOT EXISTS secrets (name TEXT PRIMARY KEY, value BLOB)`);
    db.run('INSERT OR IGNORE INTO secrets (name, value) VALUES (?, ?)', 'id-token', randomBytes(32));
    this.#secret = Buffer.from(
      db.one<{ value: Uint8Array }>('SELECT value FROM secrets WHERE name = ?', 'id-token')!.value,
    );
  }

  create(email: string, password: string, uid: string = randomUUID()): Account {
    const address = normalise(email);
    if (this.byEmail(address)) refuse(409, 'accountExists');
    const salt = randomBytes(16);
    this.#db.run(
      'INSERT INTO accounts (uid, email, salt, hash) VALUES (?, ?, ?, ?)',
      uid,
      address,
      salt,
      hashOf(password, salt),
    );
    return { uid, email: address };
  }

  byEmail(email: string): Account | undefined {
    return this.#db.one<Account>('SELECT uid, email FROM accounts WHERE email = ?', normalise(email));
  }

  signIn(email: string, password: string): Tokens {
    return this.#tokens(this.#proven(email, password, 401));
  }

  /** Refuses a wrong present password with 403, because the client would end the session on a 401. */
  changePassword(email: string, present: string, password: string): void {
    this.#proven(email, present, 403);
    if (password.length < 6) refuse(400, 'weakPassword');
    this.setPassword(email, password);
  }

  /** Deletes the sign-in, so that its address can be used again. */
  remove(uid: string): void {
    for (const table of ['sessions', 'password_resets', 'accounts'])
      this.#db.run(`DELETE FROM ${table} WHERE uid = ?`, uid);
  }

  /** Also invalidates password-reset codes that were sent to the old address. */
  changeEmail(uid: string, email: string): string {
    const address = normalise(email);
    if ((this.byEmail(address)?.uid ?? uid) !== uid) refuse(409, 'accountExists');
    this.#db.run('UPDATE accounts SET email = ? WHERE uid = ?', address, uid);
    this.#db.run('DELETE FROM password_resets WHERE uid = ?', uid);
    return address;
  }

  /** Frees the account's address for another one, and so ends its sign-in until it gets an address again. */
  releaseAddress(uid: string): void {
    this.#db.run('UPDATE accounts SET email = NULL WHERE uid = ?', uid);
    this.#db.run('DELETE FROM sessions WHERE uid = ?', uid);
  }

  /** Gives a released address back. Invitations that were sent to it stay valid. */
  restoreAddress(uid: string, email: string): void {
    this.#db.run('UPDATE accounts SET email = ? WHERE uid = ?', normalise(email), uid);
  }

  #proven(email: string, password: string, status: number): Account {
    const row = this.#db.one<Account & { salt: Uint8Array; hash: Uint8Array }>(
      'SELECT * FROM accounts WHERE email = ?',
      normalise(email),
    );
    if (!row) refuse(404, 'user-not-found');
    if (!timingSafeEqual(hashOf(password, row.salt), row.hash)) refuse(status, 'wrongPassword');
    return row;
  }

  renew(refreshToken: string): Tokens {
    const row = this.#db.one<Account>(
      'SELECT a.uid, a.email FROM sessions s JOIN accounts a USING (uid) WHERE token_hash = ?',
      digest(refreshToken),
    );
    if (!row) refuse(401, 'session-ended');
    return this.#tokens(row, refreshToken);
  }

  signOut(refreshToken: string): void {
    this.#db.run('DELETE FROM sessions WHERE token_hash = ?', digest(refreshToken));
  }

  /** Returns the account of an ID token, or undefined if the token is invalid or expired. */
  verify(idToken: string | undefined): Account | undefined {
    const [payload = '', signature = ''] = (idToken ?? '').split('.');
    const expected = this.#sign(payload);
    const given = Buffer.from(signature, 'base64url');
    if (given.length !== expected.length || !timingSafeEqual(given, expected)) return undefined;
    const { uid, email, expires } = JSON.parse(Buffer.from(payload, 'base64url').toString()) as Account & {
      expires: number;
    };
    return expires > Date.now() / 1000 ? { uid, email } : undefined;
  }

  /** Creates a code for setting a new password once. */
  startPasswordReset(email: string, life = RESET_LIFE): { account: Account; code: string } {
    const account = this.byEmail(email) ?? refuse(404, 'user-not-found');
    const code = randomBytes(24).toString('base64url');
    this.#db.run(
      'INSERT INTO password_resets (code_hash, uid, expires) VALUES (?, ?, ?)',
      digest(code),
      account.uid,
      Date.now() / 1000 + life,
    );
    return { account, code };
  }

  /** Returns the account that the code was made for. Its address is empty if it was released. */
  resetOwner(code: string): Account {
    const sql =
      "SELECT a.uid, ifnull(a.email, '') AS email FROM password_resets r JOIN accounts a USING (uid) WHERE code_hash = ? AND expires > ?";
    return this.#db.one<Account>(sql, digest(code), Date.now() / 1000) ?? refuse(410, 'resetExpired');
  }

  resetPassword(code: string, password: string): Account {
    if (password.length < 6) refuse(400, 'weakPassword');
    const account = this.resetOwner(code);
    if (!account.email) refuse(410, 'resetExpired');
    const salt = randomBytes(16);
    return this.#db.transaction(() => {
      this.#db.run('UPDATE accounts SET salt = ?, hash = ? WHERE uid = ?', salt, hashOf(password, salt), account.uid);
      this.#db.run('DELETE FROM password_resets WHERE uid = ?', account.uid);
      this.#db.run('DELETE FROM sessions WHERE uid = ?', account.uid);
      return account;
    });
  }

  setPassword(email: string, password: string): void {
    const salt = randomBytes(16);
    this.#db.run(
      'UPDATE accounts SET salt = ?, hash = ? WHERE email = ?',
      salt,
      hashOf(password, salt),
      normalise(email),
    );
  }

  #tokens(account: Account, refreshToken?: string): Tokens {
    const { uid, email } = account;
    const payload = Buffer.from(
      JSON.stringify({ uid, email, expires: Math.floor(Date.now() / 1000) + TOKEN_LIFE }),
    ).toString('base64url');
    let token = refreshToken;
    if (!token) {
      token = randomBytes(32).toString('base64url');
      this.#db.run('INSERT INTO sessions (token_hash, uid) VALUES (?, ?)', digest(token), uid);
    }
    return {
      uid,
      email,
      idToken: `${payload}.${this.#sign(payload).toString('base64url')}`,
      refreshToken: token,
      expiresIn: TOKEN_LIFE,
    };
  }

  #sign(payload: string): Buffer {
    return createHmac('sha256', this.#secret).update(payload).digest();
  }
}

const normalise = (email: string): string => email.trim().toLowerCase();
/** Tokens and codes are stored only as digests. */
export const digest = (token: string): string => createHash('sha256').update(token).digest('hex');
const hashOf = (password: string, salt: Uint8Array): Buffer => scryptSync(password, salt, 32);
