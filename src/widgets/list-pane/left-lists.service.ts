import { DestroyRef, inject, Injectable } from '@angular/core';
import { readChoice } from '#core/choices/local-choices';
import { currentDatabase } from '#core/choices/shared-choices';
import { CurrentUserService } from '#core/user/current-user.service';
import type { PagedList } from '#widgets/lists/paged-list';

/** Rows with whatever else their page wants to find again, such as the filter and the place. */
interface KeptRows {
  readonly list: Pick<PagedList<unknown>, 'rows' | 'stop'>;
}

/** Keeps the lists that were left, so that a page that comes back begins with the rows, the filter and the place that it had. */
@Injectable({ providedIn: 'root' })
export class LeftLists {
  readonly #users = inject(CurrentUserService);
  readonly #left = new Map<string, { owner: string; rows: KeptRows }>();

  /** The list of that name that was left last, or a new one. It is the page's own until that goes. */
  take<T extends KeptRows>(name: string, make: () => T): T {
    const owner = this.#owner();
    const left = this.#left.get(name);
    this.#left.delete(name);
    const rows = left?.owner === owner ? (left.rows as T) : make();
    inject(DestroyRef).onDestroy(() => {
      rows.list.stop();
      // A page that has shown nothing but a record has no list to keep.
      if (rows.list.rows().length) this.#left.set(name, { owner, rows });
    });
    return rows;
  }

  /** Nobody else, and no other agency, ever sees them. */
  #owner(): string {
    return `${this.#users.authUser?.uid} ${readChoice(currentDatabase)}`;
  }
}
