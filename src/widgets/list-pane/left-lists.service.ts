import { DestroyRef, inject, Injectable } from '@angular/core';
import { readChoice } from '#core/choices/local-choices';
import { currentDatabase } from '#core/choices/shared-choices';
import { Screen } from '#core/navigation/screen';
import { CurrentUserService } from '#core/user/current-user.service';
import type { PagedList } from '#widgets/lists/paged-list';

/** The rows, with anything else that the page wants to restore, such as the filter and the scroll position. */
interface KeptRows {
  readonly list: Pick<PagedList<unknown>, 'rows' | 'stop'>;
  /** Whether the rows have a search or filter that new pages begin without. */
  isNarrowed?(): boolean;
  uncheck?(): void;
}

interface Left {
  owner: string;
  page: Screen;
  rows: KeptRows;
}

/**
 * Keeps the lists of closed pages, so that a page opens again with the same rows and scroll position. The browser's
 * "back" opens the same page, which also gets its search, filter and checked rows back.
 */
@Injectable({ providedIn: 'root' })
export class LeftLists {
  readonly #users = inject(CurrentUserService);
  readonly #left = new Map<string, Left>();
  readonly #narrowed = new Map<string, Left>();

  /** Returns the last closed list with this name, or a new one. The list is kept again when the calling page closes. */
  take<T extends KeptRows>(name: string, make: () => T): T {
    const [owner, page] = [this.#owner(), inject(Screen)];
    const lists = this.#narrowed.get(name)?.page === page ? this.#narrowed : this.#left;
    const left = lists.get(name);
    lists.delete(name);
    const rows = left?.owner === owner ? (left.rows as T) : make();
    if (left?.page !== page) rows.uncheck?.();
    inject(DestroyRef).onDestroy(() => {
      rows.list.stop();
      // A page that was opened for a single record has loaded no rows.
      if (rows.list.rows().length) (rows.isNarrowed?.() ? this.#narrowed : this.#left).set(name, { owner, page, rows });
    });
    return rows;
  }

  /** Another user or agency must not see the rows. */
  #owner(): string {
    return `${this.#users.authUser?.uid} ${readChoice(currentDatabase)}`;
  }
}
