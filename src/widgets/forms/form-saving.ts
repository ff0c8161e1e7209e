import { signal } from '@angular/core';
import { firstValueFrom, type Observable } from 'rxjs';
import { refusalKeys } from '#core/requests/refusals';
import { keepTyped, type TypedForm } from './keep-typed';

/** A write, and the key of what to say when it fails without a reason that we have words for. */
export type Write = readonly [send: () => Observable<unknown> | Promise<unknown>, otherwise: string];

/** How the saving of a form stands. Made where `inject` works; it asks before changes are lost. */
export class FormSaving {
  readonly running = signal(false);
  /** Why the last save failed: a translation key. */
  readonly failure = signal('');
  readonly #refusal = refusalKeys();

  constructor(isChanged: () => boolean, leftWith?: TypedForm['leftWith']) {
    keepTyped({ isChanged, isSaving: this.running, leftWith });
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
      const sent = send();
      await (sent instanceof Promise ? sent : firstValueFrom(sent));
      return '';
    } catch (error) {
      return this.#refusal(error, otherwise);
    }
  }
}
