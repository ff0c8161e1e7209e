import { inject, Injectable } from '@angular/core';
import type { Subscription } from 'rxjs';
import { readChoice, textChoice, writeChoice } from '#core/choices/local-choices';
import { SessionTokenService } from '#core/user/session-token.service';
import { Identity } from '#platform/identity/identity';
import { SignOutService } from './sign-out.service';

/** Names this browser's own sign-in among the user's sessions. */
const sessionToken = textChoice('session_token', 'user');

/** Keeps to one session for each kind of device: a new one ends the others, and this one when its turn comes. */
@Injectable({ providedIn: 'root' })
export class SessionWatch {
  readonly #sessions = inject(SessionTokenService);
  readonly #signOut = inject(SignOutService);
  #watch?: Subscription;

  constructor() {
    inject(Identity).authState.subscribe((user) => {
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
      void this.#sessions.showMessageDisconnected().then(() => this.#signOut.signOut());
    });
  }
}
