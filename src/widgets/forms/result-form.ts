import { Directive, inject } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { firstValueFrom, type Observable } from 'rxjs';
import { Screen } from '#core/navigation/screen';
import { FormSaving } from './form-saving';
import type { SaveAttempts } from './save-attempts';

/** A small form that closes with its result once the server has that. A failed save leaves it open, with what was typed. */
@Directive()
export abstract class ResultForm<Result> {
  readonly screen = inject<Screen<Result>>(Screen);

  protected abstract readonly attempts: Pick<SaveAttempts<unknown>, 'check' | 'refuse'>;
  /** The key of what to say when the server gives no reason that we have words for. */
  protected abstract readonly failedText: string;
  readonly #saving = new FormSaving(() => this.isChanged());
  protected readonly saving = this.#saving.running;

  protected abstract isChanged(): boolean;
  /** Return undefined to keep the form open. */
  protected abstract result(): Result | Promise<Result | undefined>;
  /** How the result is stored: an input, where the opener says it. */
  protected abstract readonly store: () => (result: Result) => Observable<unknown>;
  /** The field that a refusal is about, if it is about one. */
  protected refusedField?(key: string): FieldTree<unknown> | undefined;

  protected async save(): Promise<void> {
    if (this.saving() || !this.attempts.check()) return;
    let result: Result | undefined;
    const store = async (): Promise<void> => {
      result = await this.result();
      if (result) await firstValueFrom(this.store()(result));
    };
    const stored = await this.#saving.run([store, this.failedText]);
    if (stored && result) this.screen.close(result);
    const key = this.#saving.failure();
    if (key) this.attempts.refuse(key, this.refusedField?.(key));
  }
}
