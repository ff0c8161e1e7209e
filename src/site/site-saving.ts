import { signal } from '@angular/core';
import { refusalKeys } from '#core/requests/refusals';
import { keepTyped } from '#widgets/forms/keep-typed';

export const differ = (a: unknown, b: unknown): boolean => JSON.stringify(a) !== JSON.stringify(b);

/** A write, and the key of what to say when it fails. */
export type Write = readonly [send: () => Promise<unknown>, otherwise: string];

/** How the saving of one of the builder's forms stands. Made where `inject` works; it asks before changes are lost. */
export class SiteSaving {
  readonly running = signal(false);
  /** Why the last save failed: a translation key. */
  readonly failure = signal('');
  readonly #refusal = refusalKeys();

  constructor(isChanged: () => boolean) {
    keepTyped({ isChanged, isSaving: this.running });
  }

  /** Sends the writes together, and waits for all of them. True when none failed. */
  async run(...writes: (Write | false)[]): Promise<boolean> {
    if (this.running()) return false;
    this.running.set(true);
    this.failure.set('');
    const failures = await Promise.all(writes.filter((write) => write !== false).map((write) => this.#send(write)));
    this.failure.set(failures.find(Boolean) ?? '');
    this.running.set(false);
    return !this.failure();
  }

  async #send([send, otherwise]: Write): Promise<string> {
    try {
      await send();
      return '';
    } catch (error) {
      return this.#refusal(error, otherwise);
    }
  }
}
