import { DestroyRef, inject, Injectable } from '@angular/core';
import { readChoice } from '#core/choices/local-choices';
import { currentDatabase } from '#core/choices/shared-choices';
import { Screen } from '#core/navigation/screen';
import { CurrentUserService } from '#core/user/current-user.service';
import type { PagedList } from '#widgets/lists/paged-list';

/** The rows, with anything else that the page wants to restore, such as the filter and the scroll position. */
interface KeptRows {
  readonly list: Pick<PagedList<unknown>, 'rows' | 'stop'>;
  /** Whether the rows have a search or filter that isn't kept when the menu opens their page. */
  isNarrowed?(): boolean;
  uncheck?(): void;
}

interface Left {
  owner: string;
  page: Screen;
  rows: KeptRows;
}

/**
 * Keeps the lists of closed pages, so that a page opens again with the same rows and scroll position. Search and
 * filter are dropped if the menu opens the page. Checked rows return only with the browser's "back".
 */
@Injectable({ providedIn: 'root' })
export class LeftLists {
  readonly #users = inject(CurrentUserService);
  readonly #left = new Map<string, Left>();
  /** Lists with a search or filter. Another page with the same name may have been open since. */
  readonly #narrowed = new WeakMap<Screen, Left>();

  /** Returns the last closed list with this name, or a new one. The list is kept again when the calling page closes. */
  take<T extends KeptRows>(name: string, make: () => T): T {
    const [owner, page] = [this.#owner(), inject(Screen)];
    const left = this.#narrowed.get(page) ?? this.#left.get(name);
    this.#narrowed.delete(page);
    this.#left.delete(name);
    // The menu passes no parameters.
    const byMenu = left?.page !== page && !Object.keys(page.params()).length;
    const fits = left?.owner === owner && !(byMenu && left.rows.isNarrowed?.());
    const rows = fits ? (left.rows as T) : make();
    if (left?.page !== page) rows.uncheck?.();
    inject(DestroyRef).onDestroy(() => {
      rows.list.stop();
      // A page that was opened for a single record has loaded no rows.
      if (!rows.list.rows().length) return;
      this.#left.set(name, { owner, page, rows });
      if (rows.isNarrowed?.()) this.#narrowed.set(page, { owner, page, rows });
    });
    return rows;
  }

  /** Another user or agency must not see the rows. */
  #owner(): string {
    return `${this.#users.authUser?.uid} ${readChoice(currentDatabase)}`;
  }
}
