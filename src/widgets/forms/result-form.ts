import { Directive, inject } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { firstValueFrom, type Observable } from 'rxjs';
import { Screen } from '#core/navigation/screen';
import { FormSaving } from './form-saving';
import type { SaveAttempts } from './save-attempts';

/**
 * A small form that closes with its result after the server has stored it. When saving fails, it stays open with the
 * typed values.
 */
@Directive()
export abstract class ResultForm<Result> {
  readonly screen = inject<Screen<Result>>(Screen);

  protected abstract readonly attempts: Pick<SaveAttempts<unknown>, 'check' | 'refuse'>;
  /** The translation key of the error for failures without a known reason. */
  protected abstract readonly failedText: string;
  readonly #saving = new FormSaving(() => this.isChanged());
  protected readonly saving = this.#saving.running;

  protected abstract isChanged(): boolean;
  /** Return undefined to keep the form open. */
  protected abstract result(): Result | Promise<Result | undefined>;
  /** Stores the result. An input where the opener of the form decides how. */
  protected abstract readonly store: () => (result: Result) => Observable<unknown>;
  /** The field that the error is about, if there is one. */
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
