import type { Observable } from 'rxjs';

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

/** The identity service: who is signed in, and the token that proves it. */
export abstract class Identity {
  /**
   * Called when the service has ended the session. The app sets it to ask for the password; after a new sign-in the
   * work goes on.
   */
  signInAgain: (user: IdentityUser) => Promise<unknown> = () => Promise.resolve();
  /** The signed-in user or null: now, and after every change. A stored session counts without a connection. */
  abstract readonly authState: Observable<IdentityUser | null>;
  abstract readonly currentUser: IdentityUser | null;
  abstract signIn(email: string, password: string): Promise<IdentityUser>;
  abstract signOut(): Promise<void>;
  /** The current ID token; gets a new one when it has expired, or when `renew` is set. */
  abstract idToken(renew?: boolean): Promise<string>;
  abstract sendPasswordReset(email: string): Promise<void>;
}
