import { signal } from '@angular/core';
import { keepAgency } from '#core/requests/keep-agency';

export type Edit<T> = (record: T) => T;

/** Shows changes at once, and sends them to the server one by one. A failed change is undone, the others stay. */
export class PendingEdits<T> {
  readonly #edits = signal<readonly Edit<T>[]>([]);
  #last: Promise<unknown> = Promise.resolve();

  /** The stored record with all changes that are still being sent. */
  over(stored: T): T {
    return this.#edits().reduce((record, edit) => edit(record), stored);
  }

  /** Resolves with whether `write` succeeded. `keep` then adds the change to the stored record. */
  run<Answer>(edit: Edit<T>, write: () => Promise<Answer>, keep: (answer: Answer) => void): Promise<boolean> {
    this.#edits.update((edits) => [...edits, edit]);
    const here = keepAgency();
    const written = this.#last.then(async () => {
      try {
        keep(await here(write));
        return true;
      } catch {
        return false;
      } finally {
        this.#edits.update((edits) => edits.slice(1));
      }
    });
    this.#last = written;
    return written;
  }

  async whenSettled(): Promise<void> {
    await this.#last;
  }
}
