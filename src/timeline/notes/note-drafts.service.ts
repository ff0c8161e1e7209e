import { inject, Injectable, signal } from '@angular/core';
import { readChoice } from '#core/choices/local-choices';
import { currentDatabase } from '#core/choices/shared-choices';
import { CurrentUserService } from '#core/user/current-user.service';
import type { TimelineLink } from '../timeline-item';

export const isContact = (type: string): boolean => ['person', 'organization', 'lead'].includes(type);

/** A note while it is being written. */
export class NoteDraft {
  /** As the editor holds it. */
  readonly text = signal<string | null>('');
  readonly deal = signal<TimelineLink | undefined>(undefined);
  readonly saving = signal(false);
}

/** A note that was begun waits under its record while somebody looks at another tab or record. */
@Injectable({ providedIn: 'root' })
export class NoteDrafts {
  readonly #user = inject(CurrentUserService).user;
  readonly #drafts = new Map<string, NoteDraft>();

  constructor() {
    // They would go with the window.
    addEventListener('beforeunload', (event) => {
      if ([...this.#drafts.values()].some((draft) => draft.text())) event.preventDefault();
    });
  }

  /**
   * A lead that becomes a contact keeps its draft, and so does a record that only the device knows, by its key there,
   * when the server takes it.
   */
  of(type: string, id: string, dealId = '', localId = ''): NoteDraft {
    const kind = isContact(type) ? 'contact' : type;
    const keyOf = (record: string): string =>
      [this.#user()?.uid, readChoice(currentDatabase), kind, record, dealId].join();
    const key = keyOf((id === '0' && localId) || id);
    const earlier = localId ? this.#drafts.get(keyOf(localId)) : undefined;
    if (!this.#drafts.has(key)) this.#drafts.set(key, earlier ?? new NoteDraft());
    return this.#drafts.get(key)!;
  }
}
