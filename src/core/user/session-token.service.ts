import { inject, Injectable } from '@angular/core';
import { from, map, type Observable, take } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { PlatformService, PlatformType } from '#core/environment/platform.service';
import { type DocumentChange, DocumentStore } from '#platform/documents/document-store';
import { fingerprint } from './fingerprint';

export type SessionDevice = 'Mobile' | 'Browser';

/** The record of one sign-in. It is never deleted, only switched off. */
export interface SessionToken {
  id: string;
  userId: string;
  token: string;
  device: SessionDevice;
  fingerPrint: string;
  active: boolean;
}

const SESSIONS = 'usersToken';

/** One session of each device kind: a new sign-in switches off the older ones of its kind. */
@Injectable({ providedIn: 'root' })
export class SessionTokenService {
  readonly #documents = inject(DocumentStore);
  readonly #platform = inject(PlatformService);
  readonly #dialogs = inject(Dialogs);
  #fingerprint = '';

  /** The kind of this device, which phone browsers share with the installed app. */
  readonly device: SessionDevice = this.#platform.type === PlatformType.Browser ? 'Browser' : 'Mobile';

  constructor() {
    void this.#readFingerprint();
  }

  create(user: { uid: string }, token: string): Observable<SessionToken> {
    const record = async (): Promise<SessionToken> => {
      // Without it the next sign-in from this very browser would switch this session off.
      if (!this.#fingerprint) await this.#readFingerprint();
      const session: SessionToken = {
        id: this.#documents.newId(),
        userId: user.uid,
        token,
        device: this.device,
        fingerPrint: this.#fingerprint,
        active: true,
      };
      await this.#documents.set(SESSIONS, session.id, session);
      return session;
    };
    return from(record());
  }

  /** Looks once: the next session to appear is a newer one, which ends this one and not the other way round. */
  revokeOthersUserToken(userId: string, device: SessionDevice, token: string): void {
    this.getByFilters({ userId, device, active: true })
      .pipe(take(1))
      .subscribe((sessions) => {
        for (const session of sessions) {
          if (session.token === token || session.fingerPrint === this.#fingerprint) continue;
          void this.#documents.update(SESSIONS, session.id, { active: false }).catch(() => undefined);
        }
      });
  }

  /** Tells the person that another sign-in has ended this one; resolves when they have read it. */
  async showMessageDisconnected(): Promise<void> {
    await this.#dialogs.alert('you_have_disconnected');
  }

  getById(id: string): Observable<SessionToken | null> {
    return this.#documents.document(SESSIONS, id);
  }

  getByFilters(filters: Partial<SessionToken>): Observable<SessionToken[]> {
    return this.#documents
      .query<SessionToken>(SESSIONS, filters)
      .pipe(map((found) => found.map((session) => session.data)));
  }

  /** The records with the token that have changed since the last time; first all of them. */
  getByToken(token: string): Observable<SessionToken[]> {
    const known = (changes: DocumentChange<SessionToken>[]): SessionToken[] =>
      changes.flatMap((change) => change.data ?? []);
    return this.#documents.changes<SessionToken>(SESSIONS, { token }).pipe(map(known));
  }

  async #readFingerprint(): Promise<void> {
    this.#fingerprint = await fingerprint().catch(() => '');
  }
}
