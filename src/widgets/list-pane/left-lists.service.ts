import { DestroyRef, inject, Injectable } from '@angular/core';
import { readChoice } from '#core/choices/local-choices';
import { currentDatabase } from '#core/choices/shared-choices';
import { CurrentUserService } from '#core/user/current-user.service';
import type { PagedList } from '#widgets/lists/paged-list';

/** The rows, with anything else that the page wants to restore, such as the filter and the scroll position. */
interface KeptRows {
  readonly list: Pick<PagedList<unknown>, 'rows' | 'stop'>;
}

/** Keeps the lists of closed pages, so that a page opens again with the same rows, filter and scroll position. */
@Injectable({ providedIn: 'root' })
export class LeftLists {
  readonly #users = inject(CurrentUserService);
  readonly #left = new Map<string, { owner: string; rows: KeptRows }>();

  /** Returns the last closed list with this name, or a new one. The list is kept again when the calling page closes. */
  take<T extends KeptRows>(name: string, make: () => T): T {
    const owner = this.#owner();
    const left = this.#left.get(name);
    this.#left.delete(name);
    const rows = left?.owner === owner ? (left.rows as T) : make();
    inject(DestroyRef).onDestroy(() => {
      rows.list.stop();
      // A page that was opened for a single record has loaded no rows.
      if (rows.list.rows().length) this.#left.set(name, { owner, rows });
    });
    return rows;
  }

  /** Another user or agency must not see the rows. */
  #owner(): string {
    return `${this.#users.authUser?.uid} ${readChoice(currentDatabase)}`;
  }
}
