import { Injectable, signal } from '@angular/core';
import { type Observable, tap } from 'rxjs';
import { type LocalChoice, writeChoice } from '#core/choices/local-choices';
import { listen } from '#core/utils/listen';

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

  /**
   * Keeps a counter, and where it is wanted its copy in local storage, at a live value. Gives back
   * what ends it: the counter is 0 then.
   */
  follow(title: string, live: Observable<number | null>, copy?: LocalChoice<string>): () => void {
    const show = (count: number | null): void => {
      this.set(title, Number(count) || 0);
      if (copy) writeChoice(copy, String(this.count(title)));
    };
    show(0);
    return listen(live.pipe(tap(show)), () => show(0));
  }

  clear(): void {
    this.#counts.set({});
  }
}
