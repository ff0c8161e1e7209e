import { Injectable, signal } from '@angular/core';
import { type Observable, tap } from 'rxjs';
import { type LocalChoice, writeChoice } from '#core/choices/local-choices';
import { listen } from '#core/utils/listen';

/**
 * Counts of unread or waiting items, by the title of their menu entry. Each area sets the count of its own entry; the
 * menu shows it.
 */
@Injectable({ providedIn: 'root' })
export class MenuCounters {
  readonly #counts = signal<Readonly<Record<string, number>>>({});

  count(title: string): number {
    return this.known(title) ?? 0;
  }

  /** Undefined until the server has sent the first count. */
  known(title: string): number | undefined {
    return this.#counts()[title];
  }

  set(title: string, count: number): void {
    this.#counts.update((counts) => ({ ...counts, [title]: Math.max(0, count) }));
  }

  /**
   * Keeps a count equal to a live value, with an optional copy in local storage. Returns a function that ends this and
   * removes the count.
   */
  follow(title: string, live: Observable<number | null>, copy?: LocalChoice<string>): () => void {
    const keep = (): void => {
      if (copy) writeChoice(copy, String(this.count(title)));
    };
    const forget = (): void => {
      this.#counts.update(({ [title]: _, ...others }) => others);
      keep();
    };
    const show = (count: number | null): void => {
      this.set(title, Number(count) || 0);
      keep();
    };
    forget();
    return listen(live.pipe(tap(show)), forget);
  }

  clear(): void {
    this.#counts.set({});
  }
}
