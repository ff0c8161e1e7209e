import { inject, Injectable } from '@angular/core';
import type { Subscription } from 'rxjs';
import { readChoice, textChoice, writeChoice } from '#core/choices/local-choices';
import { Navigation } from '#core/navigation/navigation.service';
import { FormWrites } from '#core/requests/form-writes.service';
import { SessionTokenService } from '#core/user/session-token.service';
import { Identity, type IdentityUser } from '#platform/identity/identity';
import { SignOutService } from './sign-out.service';

/** Identifies this browser's session in the user's list of sessions. */
const sessionToken = textChoice('session_token', 'user');

/**
 * Allows one session per kind of device. A new sign-in ends the older sessions, including this one when the user signs
 * in elsewhere. If a form has unsaved text, the user can sign in again above the page and keep it.
 */
@Injectable({ providedIn: 'root' })
export class SessionWatch {
  readonly #sessions = inject(SessionTokenService);
  readonly #signOut = inject(SignOutService);
  readonly #identity = inject(Identity);
  readonly #writes = inject(FormWrites);
  readonly #navigation = inject(Navigation);
  #watch?: Subscription;

  constructor() {
    this.#identity.signInAgain = (user) => this.#signInAgain(user);
    this.#identity.authState.subscribe((user) => {
      this.#watch?.unsubscribe();
      if (user) this.listenToUserTokenChanges();
    });
  }

  /** Registers a sign-in and deactivates the user's older sessions. */
  begin(uid: string): void {
    const token = crypto.randomUUID();
    writeChoice(sessionToken, token);
    this.#sessions.create({ uid }, token).subscribe((session) => {
      this.#sessions.revokeOthersUserToken(uid, session.device, token);
      this.listenToUserTokenChanges();
    });
  }

  listenToUserTokenChanges(): void {
    const token = readChoice(sessionToken);
    this.#watch?.unsubscribe();
    if (!token) return;
    this.#watch = this.#sessions.getByToken(token).subscribe((sessions) => {
      if (sessions.every((session) => session.active)) return;
      this.#watch?.unsubscribe();
      void this.#sessions.showMessageDisconnected().then(() => this.#disconnected(token));
    });
  }

  async #disconnected(token: string): Promise<void> {
    // The user may have signed in again in another window.
    if (readChoice(sessionToken) !== token) return this.listenToUserTokenChanges();
    const user = this.#identity.currentUser;
    if (user && (await this.#signInAgain(user).catch(() => false))) this.begin(user.uid);
    else await this.#signOut.signOut();
  }

  /** Asks for the password above the page if there is unsaved text, which the sign-in page would discard. */
  async #signInAgain({ email }: IdentityUser): Promise<boolean> {
    if (!this.#writes.holdsText()) return false;
    const { SignInAgainComponent } = await import('./sign-in-again.component');
    const options = { style: 'modal-question', closeOnOutside: false };
    return (await this.#navigation.openModal(SignInAgainComponent, { email }, options)) === 'signed-in';
  }
}
