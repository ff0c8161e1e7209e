/*
 * Signs users in over HTTP and holds their session in memory and in local storage. A session from
 * a sign-in or a renewal is stored by `#keep` and published by `#take`; a change from another tab
 * goes to `#take` directly. `idToken` renews a token shortly before it expires, and parallel
 * callers share one renewal. If the service has ended the session, the user can sign in again
 * before the waiting callers get an error.
 */
import { Injectable } from '@angular/core';
import { BehaviorSubject, distinctUntilChanged } from 'rxjs';
import { settings } from '../settings';
import { Identity, IdentityError, type IdentityFailure, type IdentityUser } from './identity';

interface Session extends IdentityUser {
  idToken: string;
  refreshToken: string;
  /** When the ID token expires, in milliseconds since 1970. */
  expires: number;
}

type Reply = IdentityUser & { idToken: string; refreshToken: string; expiresIn: number };

const STORED = 'identity';
/** Renew early: a token could expire while the request is on its way. */
const MARGIN = 60_000;
const REASONS: readonly string[] = ['user-not-found', 'wrong-password', 'session-ended'];

/** Keeps the session in local storage, which other tabs and later visits share. */
@Injectable()
export class ServiceIdentity extends Identity {
  #session = readSession();
  /**
   * The renewal under way. Cleared once it settles, so that a failed one isn't handed to later
   * callers.
   */
  #renewal?: Promise<Session>;
  readonly #user = new BehaviorSubject<IdentityUser | null>(userOf(this.#session));

  /**
   * A renewal publishes a new object for the same user; comparing the uid hides that from
   * subscribers.
   */
  override readonly authState = this.#user.pipe(distinctUntilChanged((a, b) => a?.uid === b?.uid));

  constructor() {
    super();
    globalThis.addEventListener('storage', (event) => {
      // The key is null when the whole storage was cleared. The event comes from another tab,
      // which has already written the storage, so nothing is stored here.
      if (event.key === STORED || event.key === null) this.#take(readSession());
    });
  }

  override get currentUser(): IdentityUser | null {
    return this.#user.value;
  }

  override async signIn(email: string, password: string): Promise<IdentityUser> {
    const session = await this.#ask('sign-in', { email, password });
    this.#keep(session);
    return userOf(session)!;
  }

  override async signOut(): Promise<void> {
    // Read before `#keep(null)` drops the session that holds it.
    const refreshToken = this.#session?.refreshToken;
    this.#keep(null);
    // The user is signed out on this device, even if this request fails.
    if (refreshToken) await post('sign-out', { refreshToken }).catch(() => undefined);
  }

  override async idToken(renew = false): Promise<string> {
    if (!this.#session) throw new IdentityError('session-ended');
    // Requests that begin during the renewal wait for it, too.
    if (renew) this.#session.expires = 0;
    // With the margin, a token that expires in 50 seconds is renewed, while one with 70 seconds
    // left is still used.
    if (this.#session.expires - MARGIN > Date.now()) return this.#session.idToken;
    this.#renewal ??= this.#renew(this.#session.refreshToken).finally(() => (this.#renewal = undefined));
    return (await this.#renewal).idToken;
  }

  override async sendPasswordReset(email: string): Promise<void> {
    await post('password-reset', { email });
  }

  async #renew(refreshToken: string): Promise<Session> {
    try {
      const session = await this.#ask('renew', { refreshToken });
      // A sign-out or another tab may have replaced the session during the request. The late
      // answer must not overwrite it, and the catch below passes this error on.
      if (this.#session?.refreshToken !== refreshToken) throw new IdentityError('session-ended');
      this.#keep(session);
      return session;
    } catch (error) {
      // True while the refused token is still the current one, so no other session has taken its
      // place.
      const isOver = (): boolean => this.#session?.refreshToken === refreshToken;
      const user = userOf(this.#session);
      if (!(error instanceof IdentityError && error.reason === 'session-ended' && user && isOver())) throw error;
      await this.signInAgain(user).catch(() => undefined);
      // The same user with a new token: the waiting callers go on. They must not go on with
      // another user's session, so in that case they get the error.
      if (this.#session?.uid === user.uid && !isOver()) return this.#session;
      if (isOver()) this.#keep(null);
      throw error;
    }
  }

  async #ask(path: string, body: object): Promise<Session> {
    // `expiresIn` is in seconds: 3600 becomes 3,600,000 milliseconds from now by the device's
    // clock.
    const { uid, email, idToken, refreshToken, expiresIn } = (await post(path, body)) as Reply;
    return { uid, email, idToken, refreshToken, expires: Date.now() + expiresIn * 1000 };
  }

  #keep(session: Session | null): void {
    if (session) localStorage.setItem(STORED, JSON.stringify(session));
    else localStorage.removeItem(STORED);
    this.#take(session);
  }

  #take(session: Session | null): void {
    this.#session = session;
    this.#user.next(userOf(session));
  }
}

function userOf(session: Session | null): IdentityUser | null {
  return session && { uid: session.uid, email: session.email };
}

function readSession(): Session | null {
  try {
    // An empty storage yields null, and so does text that can't be parsed: both mean signed out.
    return JSON.parse(localStorage.getItem(STORED) ?? 'null') as Session | null;
  } catch {
    return null;
  }
}

async function post(path: string, body: object): Promise<unknown> {
  const reply = await fetch(`${settings.identityUrl}/${path}`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify(body),
    signal: AbortSignal.timeout(60_000),
  }).catch(() => {
    // A request that runs out of time before the reply begins ends here, too.
    throw new IdentityError('no-connection');
  });
  const answer = (await reply.json().catch(() => undefined)) as { message?: string } | undefined;
  if (reply.ok && answer) return answer;
  throw new IdentityError(REASONS.includes(answer?.message ?? '') ? (answer!.message as IdentityFailure) : 'failed');
}
