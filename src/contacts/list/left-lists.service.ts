import { DestroyRef, inject, Injectable } from '@angular/core';
import { readChoice } from '#core/choices/local-choices';
import { currentDatabase } from '#core/choices/shared-choices';
import { CurrentUserService } from '#core/user/current-user.service';
import { ContactRows } from './contact-rows';
import type { ListKind } from './list-kind';

/** Keeps the lists that were left, so that a page that comes back begins with the rows, the filter and the place that it had. */
@Injectable({ providedIn: 'root' })
export class LeftLists {
  readonly #users = inject(CurrentUserService);
  readonly #left = new Map<ListKind, { owner: string; rows: ContactRows }>();

  /** The list that was left last, or a new one. It is the page's own until that goes. */
  take(kind: ListKind): ContactRows {
    const owner = this.#owner();
    const left = this.#left.get(kind);
    this.#left.delete(kind);
    const rows = left?.owner === owner ? left.rows : new ContactRows(kind);
    inject(DestroyRef).onDestroy(() => {
      rows.list.stop();
      // A page that has shown nothing but a record has no list to keep.
      if (rows.list.rows().length) this.#left.set(kind, { owner, rows });
    });
    return rows;
  }

  /** Nobody else, and no other agency, ever sees them. */
  #owner(): string {
    return `${this.#users.authUser?.uid} ${readChoice(currentDatabase)}`;
  }
}
