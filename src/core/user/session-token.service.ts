import { inject, Injectable } from '@angular/core';
import { catchError, from, map, NEVER, type Observable, take } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { PlatformService, PlatformType } from '#core/environment/platform.service';
import { type DocumentChange, DocumentStore } from '#platform/documents/document-store';
import { fingerprint } from './fingerprint';

export type SessionDevice = 'Mobile' | 'Browser';

/** The record of one sign-in. It is deactivated, never deleted. */
export interface SessionToken {
  id: string;
  userId: string;
  token: string;
  device: SessionDevice;
  fingerPrint: string;
  active: boolean;
}

const SESSIONS = 'usersToken';

/** Allows one session per kind of device: a sign-in deactivates older sessions on devices of the same kind. */
@Injectable({ providedIn: 'root' })
export class SessionTokenService {
  readonly #documents = inject(DocumentStore);
  readonly #platform = inject(PlatformService);
  readonly #dialogs = inject(Dialogs);
  #fingerprint = '';

  /** Phone browsers count as "Mobile", like the installed app. */
  readonly device: SessionDevice = this.#platform.type === PlatformType.Browser ? 'Browser' : 'Mobile';

  constructor() {
    void this.#readFingerprint();
  }

  /** Emits nothing if the record can't be stored. */
  create(user: { uid: string }, token: string): Observable<SessionToken> {
    const record = async (): Promise<SessionToken> => {
      if (!this.#fingerprint) void this.#readFingerprint();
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
    return from(record()).pipe(catchError(() => NEVER));
  }

  /** Reads the sessions only once. Sessions that appear later are newer and must not be deactivated by this one. */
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

  /** Tells the user that another sign-in has ended this session. Resolves when the user closes the dialog. */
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

  /** Emits all records with the token, then each change. */
  getByToken(token: string): Observable<SessionToken[]> {
    const known = (changes: DocumentChange<SessionToken>[]): SessionToken[] =>
      changes.flatMap((change) => change.data ?? []);
    return this.#documents.changes<SessionToken>(SESSIONS, { token }).pipe(map(known));
  }

  async #readFingerprint(): Promise<void> {
    this.#fingerprint = await fingerprint().catch(() => '');
  }
}
