/*
 * Checks, sends and closes a form whose subclass supplies the fields, the attempts, the original
 * value and the request. A save goes from the check to the request, then either closes the screen
 * with the saved entry or hands a refusal key to the attempts. One loading signal blocks a second
 * save and tells keepTyped that a save is running.
 */
import { Directive, inject, signal } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { firstValueFrom, type Observable } from 'rxjs';
import { Screen } from '#core/navigation/screen';
import { keepTyped } from '#widgets/forms/keep-typed';
import type { SaveAttempts } from '#widgets/forms/save-attempts';
import { refusalKeys } from '../../inputs/refusals';

/** The form of one named entry. It stays open, with what was typed, until the server has the entry. */
@Directive()
export abstract class EntryForm<T extends { name: string }> {
  readonly screen = inject<Screen<T>>(Screen);

  protected abstract readonly fields: FieldTree<T>;
  protected abstract readonly attempts: SaveAttempts<T>;
  protected readonly showLoading = signal(false);
  readonly #refusal = refusalKeys();

  constructor() {
    keepTyped({
      // Compared as JSON text, so typing a value back to the original counts as unchanged.
      isChanged: () => JSON.stringify(this.fields().value()) !== JSON.stringify(this.original()),
      isSaving: this.showLoading,
    });
  }

  protected abstract readonly original: () => T;
  protected abstract write(entry: T): Observable<unknown>;

  protected async save(): Promise<void> {
    if (this.showLoading() || !this.attempts.check()) return;
    const typed = this.fields().value() as T;
    const entry = { ...typed, name: typed.name.trim() };
    this.showLoading.set(true);
    try {
      await firstValueFrom(this.write(entry));
      this.screen.close(entry);
    } catch (error) {
      const key = this.#refusal(error, 'catalogue_save_error');
      const name = (this.fields as unknown as FieldTree<{ name: string }>).name;
      // A key ending in 'already exists' is put on the name field; other refusals name no field.
      this.attempts.refuse(key, key.endsWith('already exists') ? name : undefined);
    } finally {
      this.showLoading.set(false);
    }
  }
}
