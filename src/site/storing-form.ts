import { Directive, inject, input, signal } from '@angular/core';
import { firstValueFrom, type Observable } from 'rxjs';
import { Screen } from '#core/navigation/screen';
import { refusalKeys } from '#settings/inputs/refusals';
import { keepTyped } from '#widgets/forms/keep-typed';
import type { SaveAttempts } from '#widgets/forms/save-attempts';

/** A form whose opener says how its result is stored. It stays open, with what was typed, until that is done. */
@Directive()
export abstract class StoringForm<Result> {
  readonly store = input.required<(result: Result) => Observable<unknown>>();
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

  protected async save(): Promise<void> {
    if (this.saving() || !this.attempts.check()) return;
    this.saving.set(true);
    try {
      const result = await this.result();
      if (!result) return;
      await firstValueFrom(this.store()(result));
      this.screen.close(result);
    } catch (error) {
      this.attempts.refuse(this.#refusal(error, this.failedText));
    } finally {
      this.saving.set(false);
    }
  }
}
