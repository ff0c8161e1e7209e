import { afterRenderEffect, effect, type Signal, signal, untracked, type WritableSignal } from '@angular/core';
import type { ListWindow } from './list-window';
import type { RowKey } from '../paged-list';
import type { RowLayout } from './row-layout';

/** Keeps the keyboard focus on a row while the user scrolls, and moves it to the next row when the row is removed. */
export class RowFocus<T> {
  readonly #layout: Signal<RowLayout<T>>;
  readonly #window: ListWindow<T>;
  /** The focused row, or the row that contains the focused element. */
  readonly #key: WritableSignal<RowKey | undefined>;
  /** The row that gets the focus once it is drawn. */
  readonly #next = signal<number | undefined>(undefined);
  #index = 0;
  /** The keys of all rows when the row was focused. */
  #keys: readonly RowKey[] = [];
  #last?: RowKey;

  constructor(layout: Signal<RowLayout<T>>, window: ListWindow<T>, key: WritableSignal<RowKey | undefined>) {
    this.#layout = layout;
    this.#window = window;
    this.#key = key;
    effect(() => {
      const focused = key();
      if (focused !== undefined) this.#follow(focused, layout());
    });
    afterRenderEffect(() => {
      window.rows();
      const next = this.#next();
      if (next !== undefined) untracked(() => this.#arrive(next));
    });
  }

  to(index: number): void {
    this.#next.set(index);
    this.#window.reveal(index);
  }

  /** The row from which the next key moves on: the one that is about to get the focus, else the given one. */
  from(index: number): number {
    return this.#next() ?? index;
  }

  /** Focuses the row at once if it is drawn, because the next key may come before the next rendering. */
  move(index: number): void {
    this.to(index);
    this.#arrive(index);
  }

  /**
   * The keyboard focus has reached the list: move it to the last focused row, else to `otherwise`, else to a visible
   * row.
   */
  enter(list: HTMLElement, otherwise: RowKey | undefined): void {
    if (!list.matches(':focus-visible')) return;
    const layout = this.#layout();
    const known = [this.#last, otherwise]
      .map((key) => (key === undefined ? -1 : layout.indexOf(key)))
      .find((index) => index >= 0);
    this.to(known ?? this.#window.place()?.index ?? 0);
  }

  arrived(event: FocusEvent): void {
    const item = this.#window.itemOf(event.target);
    if (!item) return;
    this.#index = item.index;
    this.#last = item.key;
    this.#key.set(item.key);
  }

  left(event: FocusEvent, list: HTMLElement): void {
    const key = this.#key();
    // The focus is still in the list if only the browser window lost it.
    if (key === undefined || list.contains(event.relatedTarget as Node | null) || list.contains(document.activeElement))
      return;
    // If the row was removed, `#follow` moves the focus to the next one.
    if (this.#layout().indexOf(key) >= 0) this.#key.set(undefined);
  }

  #follow(key: RowKey, layout: RowLayout<T>): void {
    const index = layout.indexOf(key, this.#index);
    if (index >= 0) [this.#index, this.#keys] = [index, layout.keys];
    else if (layout.size) {
      // Search by key: the rows above may have changed, too.
      const next = this.#keys.slice(this.#index + 1).find((other) => layout.indexOf(other) >= 0);
      const place = next === undefined ? Math.min(this.#index, layout.size - 1) : layout.indexOf(next);
      untracked(() => this.to(place));
    } else this.#key.set(undefined);
  }

  #arrive(index: number): void {
    const key = this.#layout().keys[index];
    const element = key === undefined ? undefined : this.#window.element(key);
    if (key !== undefined && !element) return;
    this.#next.set(undefined);
    element?.focus({ preventScroll: true });
    // The row is drawn now and its height known, so scroll again.
    this.#window.reveal(index);
  }
}

/** The row that a key moves to from the row at `index`; undefined for other keys. */
export function rowByKey(key: string, index: number, count: number, page: number): number | undefined {
  const steps: Record<string, number> = {
    ArrowDown: 1,
    ArrowUp: -1,
    PageDown: page,
    PageUp: -page,
    Home: -count,
    End: count,
  };
  const step = steps[key];
  return step === undefined ? undefined : Math.min(Math.max(index + step, 0), count - 1);
}
