import { Directive, inject, input, signal } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { firstValueFrom, type Observable } from 'rxjs';
import { Screen } from '#core/navigation/screen';
import { refusalKeys } from '#core/requests/refusals';
import { keepTyped } from './keep-typed';
import type { SaveAttempts } from './save-attempts';

/** A small form that stays open, with what was typed, until the server has its result. */
@Directive()
export abstract class SavingForm<Result> {
  readonly screen = inject<Screen<Result>>(Screen);

  protected abstract readonly attempts: Pick<SaveAttempts<unknown>, 'check' | 'refuse'>;
  /** The key of what to say when the server gives no reason that we have words for. */
  protected abstract readonly failedText: string;
  protected readonly saving = signal(false);
  readonly #refusal = refusalKeys();

  constructor() {
    keepTyped({ isChanged: () => this.isChanged(), isSaving: this.saving });
  }

  protected abstract isChanged(): boolean;
  /** Nothing keeps the form open without a word. */
  protected abstract result(): Result | Promise<Result | undefined>;
  protected abstract write(result: Result): Observable<unknown>;
  /** The field that a refusal is about, if it is about one. */
  protected refusedField?(key: string): FieldTree<unknown> | undefined;

  protected async save(): Promise<void> {
    if (this.saving() || !this.attempts.check()) return;
    this.saving.set(true);
    try {
      const result = await this.result();
      if (!result) return;
      await firstValueFrom(this.write(result));
      this.screen.close(result);
    } catch (error) {
      const key = this.#refusal(error, this.failedText);
      this.attempts.refuse(key, this.refusedField?.(key));
    } finally {
      this.saving.set(false);
    }
  }
}

/** One whose opener says how its result is stored. */
@Directive()
export abstract class StoringForm<Result> extends SavingForm<Result> {
  readonly store = input.required<(result: Result) => Observable<unknown>>();

  protected write(result: Result): Observable<unknown> {
    return this.store()(result);
  }
}
