import { computed, effect, type Signal, type WritableSignal } from '@angular/core';
import type { RowKey } from './paged-list';
import type { RowLayout } from './rows/row-layout';

/** The keys of the selected rows; undefined while selecting is off. */
export type Selection = ReadonlySet<RowKey> | undefined;

/** Selects single rows, ranges or all rows, and drops rows that have left the list. */
export class ListSelection<T> {
  readonly #layout: Signal<RowLayout<T>>;
  readonly #selected: WritableSignal<Selection>;
  /** Where the current range starts, and what was selected before it. */
  #range?: { from: RowKey; before: Selection };

  readonly isAll = computed(() => this.#selected()?.size === this.#layout().size);

  constructor(layout: Signal<RowLayout<T>>, selected: WritableSignal<Selection>) {
    this.#layout = layout;
    this.#selected = selected;
    effect(() => {
      const selection = selected();
      const there = selection && [...selection].filter((key) => layout().indexOf(key) >= 0);
      if (there && there.length < selection.size) selected.set(new Set(there));
    });
  }

  toggle(key: RowKey): void {
    const keys = new Set(this.#selected());
    if (!keys.delete(key)) keys.add(key);
    this.#selected.set(keys);
    this.#range = { from: key, before: keys };
  }

  /** Selects the range from the last selected row, or else from `from`, to the row at `to`. */
  extend(to: number, from: RowKey): void {
    const layout = this.#layout();
    if (!this.#selected() || !this.#range || layout.indexOf(this.#range.from) < 0)
      this.#range = { from, before: this.#selected() };
    const begin = layout.indexOf(this.#range.from);
    const [first, last] = begin < 0 ? [to, to] : [Math.min(begin, to), Math.max(begin, to)];
    this.#selected.set(new Set([...(this.#range.before ?? []), ...layout.keys.slice(first, last + 1)]));
  }

  all(): void {
    this.#selected.set(new Set(this.#layout().keys));
  }

  toggleAll(): void {
    if (this.isAll()) this.#selected.set(new Set());
    else this.all();
  }
}
