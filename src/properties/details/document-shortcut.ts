import { computed, inject, linkedSignal, type Signal, untracked, type WritableSignal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { catchError, map, type Observable, of } from 'rxjs';
import { readInstant } from '#core/dates/instant';
import { LARGE_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { foldAccents } from '#core/texts/fold-accents';
import { DocumentRights } from '#documents/document-rights';
import { DocumentService } from '#documents/document.service';
import type { OpenedProperty } from './opened-property';

const MINUTE = 60_000;
const WINDOW = 60;

/** The minutes left of the hour after a change; undefined when it is over. The server's clock may be ahead. */
export function minutesLeft(updatedAt: string | number | undefined, now: number): number | undefined {
  const at = readInstant(updatedAt);
  const left = at ? WINDOW - Math.floor(Math.abs(now - at.getTime()) / MINUTE) : 0;
  return left > 0 ? left : undefined;
}

export const isAuthorization = ({ name }: { name: string }): boolean =>
  /autorizacao|exclusividade/i.test(foldAccents(name));

/**
 * Offers to create a missing authorization for the owner to sign, in the hour after a property was saved. It checks only
 * when the property opens and after its review: a card that appears later would move the switches below.
 */
export class DocumentShortcut {
  readonly #documents = inject(DocumentService);
  readonly #rights = inject(DocumentRights);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #opened: OpenedProperty;
  readonly #reviewedAt: WritableSignal<number | undefined>;

  readonly diffMinutes: Signal<number | undefined>;

  constructor(opened: OpenedProperty) {
    this.#opened = opened;
    this.#reviewedAt = linkedSignal<unknown, number | undefined>({
      source: opened.ownDbId,
      computation: () => undefined,
    });
    const offered = computed(() => opened.canWrite() && this.#rights.on().write);
    this.diffMinutes = rxResource({
      params: () => (offered() && opened.ownDbId() ? { id: opened.ownDbId()!, at: this.#reviewedAt() } : undefined),
      stream: ({ params }) => this.#look(params.id, params.at),
    }).value;
  }

  check(reviewedAt: number): void {
    this.#reviewedAt.set(reviewedAt);
  }

  async createDocumentByShort(): Promise<void> {
    const params = { property: this.#opened.whole()!, documentType: 'notify_signers' };
    await this.#navigation.openModal('DocumentFormComponent', params, LARGE_FORM);
  }

  #look(property_id: string, reviewedAt?: number): Observable<number | undefined> {
    const minutes = minutesLeft(reviewedAt ?? untracked(this.#opened.record)?.updated_at, Date.now());
    if (!minutes) return of(undefined);
    return this.#documents.getDocumentList({ property_id }).pipe(
      map(({ documents }) => (documents.some(isAuthorization) ? undefined : minutes)),
      catchError(() => {
        this.#notices.error('document_get_list_error');
        return of(undefined);
      }),
    );
  }
}
