import { signal } from '@angular/core';
import { firstValueFrom, type Observable } from 'rxjs';

interface Words {
  /** Translation keys. */
  taken: string;
  /** Shown if the request fails. Without it the value then counts as free. */
  unknown?: string;
}

/**
 * Checks whether another profile uses a value, such as a nickname. Each answer is kept with the value it belongs to.
 */
export class FreeCheck {
  readonly #find: (value: string) => Observable<{ uid: string }>;
  readonly #words: Words;
  readonly #faults = signal<Readonly<Record<string, string>>>({});
  readonly #asking = signal(0);

  constructor(find: (value: string) => Observable<{ uid: string }>, words: Words) {
    this.#find = find;
    this.#words = words;
  }

  busy(): boolean {
    return this.#asking() > 0;
  }

  errorOf(value: string): { kind: string; message: string } | undefined {
    const message = this.#faults()[`=${value.trim()}`];
    return message ? { kind: 'taken', message } : undefined;
  }

  /** The profile's own value isn't checked. */
  async check(typed: string, own: { uid: string; value: string }): Promise<void> {
    const value = typed.trim();
    if (!value || value === own.value) return;
    this.#asking.update((count) => count + 1);
    const fault = await firstValueFrom(this.#find(value)).then(
      (found) => (found.uid === own.uid ? '' : this.#words.taken),
      (error: Error) => (error.message === 'user_not_found' ? '' : (this.#words.unknown ?? '')),
    );
    this.#faults.update((faults) => ({ ...faults, [`=${value}`]: fault }));
    this.#asking.update((count) => count - 1);
  }
}
