import type { Observable } from 'rxjs';

/** Whom the identity service has signed in. */
export interface IdentityUser {
  uid: string;
  email: string;
}

export type IdentityFailure = 'user-not-found' | 'wrong-password' | 'no-connection' | 'session-ended' | 'failed';

export class IdentityError extends Error {
  readonly reason: IdentityFailure;

  constructor(reason: IdentityFailure) {
    super(reason);
    this.reason = reason;
  }
}

/** The hosted identity service: who is signed in, and the token that proves it. */
export abstract class Identity {
  /** Lets the person sign in anew where the service has ended their session; who does so goes on as if nothing had happened. */
  signInAgain: (user: IdentityUser) => Promise<unknown> = () => Promise.resolve();
  /** The signed-in user or null, at once and after every change; a restored session needs no connection. */
  abstract readonly authState: Observable<IdentityUser | null>;
  abstract readonly currentUser: IdentityUser | null;
  abstract signIn(email: string, password: string): Promise<IdentityUser>;
  abstract signOut(): Promise<void>;
  /** The current ID token, renewed when it has expired or when `renew` asks for it. */
  abstract idToken(renew?: boolean): Promise<string>;
  abstract sendPasswordReset(email: string): Promise<void>;
}
