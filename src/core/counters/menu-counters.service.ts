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
    return this.known(title) ?? 0;
  }

  /** Undefined until the server has told it: the first count is no news. */
  known(title: string): number | undefined {
    return this.#counts()[title];
  }

  set(title: string, count: number): void {
    this.#counts.update((counts) => ({ ...counts, [title]: Math.max(0, count) }));
  }

  /**
   * Keeps a counter, and where it is wanted its copy in local storage, at a live value. Gives back
   * what ends it: the counter is 0 then.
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
