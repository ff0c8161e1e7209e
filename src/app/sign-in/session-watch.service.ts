import { inject, Injectable } from '@angular/core';
import type { Subscription } from 'rxjs';
import { readChoice, textChoice, writeChoice } from '#core/choices/local-choices';
import { Navigation } from '#core/navigation/navigation.service';
import { FormWrites } from '#core/requests/form-writes.service';
import { SessionTokenService } from '#core/user/session-token.service';
import { Identity, type IdentityUser } from '#platform/identity/identity';
import { SignOutService } from './sign-out.service';

/** Names this browser's own sign-in among the user's sessions. */
const sessionToken = textChoice('session_token', 'user');

/**
 * Keeps to one session for each kind of device: a new one ends the others, and this one when its turn comes. Whoever
 * has typed something meanwhile may sign in again above their page, and keeps it.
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

  /** Enters a sign-in among the user's sessions and switches off the older ones. */
  begin(uid: string): void {
    const token = crypto.randomUUID();
    writeChoice(sessionToken, token);
    this.#sessions.create({ uid }, token).subscribe({
      next: (session) => {
        this.#sessions.revokeOthersUserToken(uid, session.device, token);
        this.listenToUserTokenChanges();
      },
      error: () => undefined,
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
    // They may have signed in again in another window.
    if (readChoice(sessionToken) !== token) return this.listenToUserTokenChanges();
    const user = this.#identity.currentUser;
    if (user && (await this.#signInAgain(user).catch(() => false))) this.begin(user.uid);
    else await this.#signOut.signOut();
  }

  /** The sign-in page would take the place of what has been typed. */
  async #signInAgain({ email }: IdentityUser): Promise<boolean> {
    if (!this.#writes.holdsText()) return false;
    const { SignInAgainComponent } = await import('./sign-in-again.component');
    const options = { style: 'modal-question', closeOnOutside: false };
    return (await this.#navigation.openModal(SignInAgainComponent, { email }, options)) === 'signed-in';
  }
}
