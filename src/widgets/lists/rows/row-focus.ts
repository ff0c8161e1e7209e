import { afterRenderEffect, effect, type Signal, signal, untracked, type WritableSignal } from '@angular/core';
import type { ListWindow } from './list-window';
import type { RowKey } from '../paged-list';
import type { RowLayout } from './row-layout';

/** Keeps the focus on a row while the list scrolls away under it, and hands it on when the row goes. */
export class RowFocus<T> {
  readonly #layout: Signal<RowLayout<T>>;
  readonly #window: ListWindow<T>;
  /** The row that has the focus, or holds what has it. */
  readonly #key: WritableSignal<RowKey | undefined>;
  /** The row that gets the focus as soon as it is drawn. */
  readonly #next = signal<number | undefined>(undefined);
  #index = 0;
  /** The rows among which that was its place. */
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

  /** The row that keys count from: the one that the focus is on its way to, else the given one. */
  from(index: number): number {
    return this.#next() ?? index;
  }

  /** At once where the row is drawn: people press the next key before anything is drawn again. */
  move(index: number): void {
    this.to(index);
    this.#arrive(index);
  }

  /** The list itself was reached with the keyboard: back to the row that had the focus, else to one that shows. */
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
    // It is still here when only the browser's window has lost it.
    if (key === undefined || list.contains(event.relatedTarget as Node | null) || list.contains(document.activeElement))
      return;
    // A row that goes takes the focus with it; the next one gets it.
    if (this.#layout().indexOf(key) >= 0) this.#key.set(undefined);
  }

  #follow(key: RowKey, layout: RowLayout<T>): void {
    const index = layout.indexOf(key, this.#index);
    if (index >= 0) [this.#index, this.#keys] = [index, layout.keys];
    else if (layout.size) {
      // A list that was read anew may lack the rows above, too.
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
    // Now that it is drawn, its height is known.
    this.#window.reveal(index);
  }
}

/** The row that a key leads to, counted from the one that has the focus. */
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
