import { DestroyRef, inject, Injectable, signal } from '@angular/core';
import { readChoice } from '#core/choices/local-choices';
import { currentDatabase } from '#core/choices/shared-choices';
import { CurrentUserService } from '#core/user/current-user.service';
import type { TimelineLink } from '../timeline-item';
import type { MentionedUser } from '../timeline-note';

export const isContact = (type: string): boolean => ['person', 'organization', 'lead'].includes(type);

/** An unsaved note. */
export class NoteDraft {
  /** The editor's value. */
  readonly text = signal<string | null>('');
  readonly deal = signal<TimelineLink | undefined>(undefined);
  readonly saving = signal(false);
  /** The uids of the users mentioned so far, in the order in which they were picked. */
  readonly #picked = new Set<string>();

  /** Must be called with each new text. */
  rememberPicked(uids: readonly string[]): void {
    for (const uid of uids) this.#picked.add(uid);
  }

  inOrderPicked(users: readonly MentionedUser[]): MentionedUser[] {
    const order = [...this.#picked];
    return users.toSorted((one, other) => order.indexOf(one.db_id) - order.indexOf(other.db_id));
  }

  clear(): void {
    this.text.set('');
    this.deal.set(undefined);
    this.#picked.clear();
  }
}

/** Keeps unsaved notes by record while the user looks at another tab or record. */
@Injectable({ providedIn: 'root' })
export class NoteDrafts {
  readonly #user = inject(CurrentUserService).user;
  readonly #drafts = new Map<string, NoteDraft>();

  constructor() {
    // Closing the window would lose the drafts.
    const keep = (event: Event): void => {
      if ([...this.#drafts.values()].some((draft) => draft.text())) event.preventDefault();
    };
    addEventListener('beforeunload', keep);
    inject(DestroyRef).onDestroy(() => removeEventListener('beforeunload', keep));
  }

  /**
   * Returns the draft for a record. It stays the same after a lead has become a contact, and after a record of this
   * device was uploaded, which `localId` identifies.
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
