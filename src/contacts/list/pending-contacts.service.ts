import { inject, Injectable } from '@angular/core';
import { catchError, debounceTime, forkJoin, map, merge, type Observable, of, switchMap, tap } from 'rxjs';
import { MenuCounters } from '#core/counters/menu-counters.service';
import type { BackgroundWork } from '#core/navigation/area';
import type { AgencyAccount, CurrentUser } from '#core/user/user-profile';
import { listen } from '#core/utils/listen';
import { LiveValues } from '#platform/live-values/live-values';
import { ContactsService } from '../contacts.service';
import { ContactChanges } from './contact-changes.service';

/** Several changes that come together ask once. */
const PAUSE = 500;

/**
 * The badges of the contacts and the leads: how many wait for a review. Whoever gets a new one is
 * notified, so the counters are read again with every notification.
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

  /** Nothing when it can't be read now. The shortest list tells it without marking anything as seen. */
  #count(contact_type?: string): Observable<number | undefined> {
    const filters = { ...(contact_type && { contact_type }), limit: 1, clear_notifications: 'false' };
    return this.#contacts.getContacts('recently_created', null, filters).pipe(
      map(({ pending_count }) => pending_count),
      catchError(() => of(undefined)),
    );
  }
}
