import { signal } from '@angular/core';
import { identity, type MonoTypeOperatorFunction, tap } from 'rxjs';
import type { RowsPage } from '#widgets/lists/paged-list';

/** The text in a picker's search bar. If a search fails and the former rows return, so does their text. */
export class PickerText {
  readonly value = signal('');
  /** The text with which the shown rows were found; undefined without rows. */
  #found: string | undefined;

  /** Follows the reading of a page for the given search. */
  follow<Row>(cursor: string, { search_text: text = '' } = {}): MonoTypeOperatorFunction<RowsPage<Row>> {
    if (cursor) return identity;
    return tap({
      next: ({ rows }) => (this.#found = rows.length ? text : undefined),
      // The user may be typing another text already.
      error: () => this.value.update((typed) => (typed === text ? (this.#found ?? text) : typed)),
    });
  }
}
