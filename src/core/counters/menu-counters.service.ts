import { Injectable, signal } from '@angular/core';

/**
 * What waits for the user, by the title of the menu entry that shows it. An area sets the counter
 * of its own entry; the menu only reads them.
 */
@Injectable({ providedIn: 'root' })
export class MenuCounters {
  readonly #counts = signal<Readonly<Record<string, number>>>({});

  count(title: string): number {
    return this.#counts()[title] ?? 0;
  }

  set(title: string, count: number): void {
    this.#counts.update((counts) => ({ ...counts, [title]: Math.max(0, count) }));
  }

  clear(): void {
    this.#counts.set({});
  }
}
