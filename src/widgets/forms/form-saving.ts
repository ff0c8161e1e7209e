import { signal } from '@angular/core';
import { firstValueFrom, type Observable } from 'rxjs';
import { refusalKeys } from '#core/requests/refusals';
import { RequestError } from '#core/requests/request-error';
import { keepTyped, type TypedForm } from './keep-typed';

/** A request, and the translation key of the error for failures without a known reason. */
export type Write = readonly [send: () => Observable<unknown> | Promise<unknown>, otherwise: string];

/** Saves a form, one request at a time, and asks before unsaved changes are lost. Create it in an injection context. */
export class FormSaving {
  readonly running = signal(false);
  /** Why the last save failed: a translation key. */
  readonly failure = signal('');
  readonly #refusal = refusalKeys();

  constructor(isChanged: () => boolean, leftWith?: TypedForm['leftWith']) {
    keepTyped({ isChanged, isSaving: this.running, leftWith });
  }

  /** Sends all writes at once and waits for them. Resolves with true when none failed. */
  async run(...writes: (Write | false)[]): Promise<boolean> {
    if (this.running()) return false;
    this.running.set(true);
    this.failure.set('');
    const failures = await Promise.all(writes.filter((write) => write !== false).map((write) => this.#send(write)));
    this.failure.set(failures.find(Boolean) ?? '');
    this.running.set(false);
    return !this.failure();
  }

  /**
   * For forms that show the server's refusals themselves. Resolves with the result of `work`, or undefined when it
   * failed.
   */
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
