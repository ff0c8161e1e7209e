import { signal } from '@angular/core';
import { firstValueFrom, type Observable } from 'rxjs';
import { refusalKeys } from '#core/requests/refusals';
import { RequestError } from '#core/requests/request-error';
import { keepTyped, type TypedForm } from './keep-typed';

/** A write, and the key of what to say when it fails without a reason that we have words for. */
export type Write = readonly [send: () => Observable<unknown> | Promise<unknown>, otherwise: string];

/** The saving of a form, one at a time. Made where `inject` works; it asks before changes are lost. */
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

  /** For a form with words of its own for what the server refuses. Gives what the work gives; undefined when it failed. */
  async attempt<T>(work: () => Promise<T>, refused: (error: RequestError) => void): Promise<T | undefined> {
    if (this.running()) return undefined;
    this.running.set(true);
    try {
      return await work();
    } catch (error) {
      refused(RequestError.from(error));
      return undefined;
    } finally {
      this.running.set(false);
    }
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
