import { inject, Injectable } from '@angular/core';
import { catchError, debounceTime, forkJoin, map, merge, type Observable, of, switchMap, tap } from 'rxjs';
import { MenuCounters } from '#core/counters/menu-counters.service';
import type { BackgroundWork } from '#core/navigation/area';
import type { AgencyAccount, CurrentUser } from '#core/user/user-profile';
import { listen } from '#core/utils/listen';
import { LiveValues } from '#platform/live-values/live-values';
import { ContactsService } from '../contacts.service';
import { ContactChanges } from './contact-changes.service';

/** Debounce: one request for several changes at once. */
const PAUSE = 500;

/**
 * Counts contacts and leads that wait for a review, for the menu's badges. Users get a notification for a new contact,
 * so every notification triggers a new count.
 */
@Injectable({ providedIn: 'root' })
export class PendingContacts implements BackgroundWork {
  readonly #contacts = inject(ContactsService);
  readonly #changes = inject(ContactChanges);
  readonly #counters = inject(MenuCounters);
  readonly #values = inject(LiveValues);

  start({ uid }: CurrentUser, { database }: AgencyAccount): () => void {
    const news = merge(this.#values.value(`notifications/${uid}/${database}`), this.#changes.changes).pipe(
      debounceTime(PAUSE),
    );
    return listen(
      news.pipe(
        switchMap(() => forkJoin({ contacts: this.#count(), leads: this.#count('lead') })),
        tap((counts) => {
          for (const [title, count] of Object.entries(counts))
            if (count !== undefined) this.#counters.set(title, count);
        }),
      ),
    );
  }

  /** Resolves with undefined if the count can't be read. Reads one row only, without marking notifications as seen. */
  #count(contact_type?: string): Observable<number | undefined> {
    const filters = { ...(contact_type && { contact_type }), limit: 1, clear_notifications: 'false' };
    return this.#contacts.getContacts('recently_created', null, filters).pipe(
      map(({ pending_count }) => pending_count),
      catchError(() => of(undefined)),
    );
  }
}
