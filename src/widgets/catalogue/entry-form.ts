/*
 * Base for forms whose entry has a name: compares the fields with the original, builds the result
 * and links a refused duplicate to the name field.
 */
import { Directive } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { differ } from '#core/utils/differ';
import { ResultForm } from '#widgets/forms/result-form';

@Directive()
export abstract class EntryForm<T extends { name: string }> extends ResultForm<T> {
  protected abstract readonly fields: FieldTree<T>;
  protected abstract readonly original: () => T;
  protected readonly failedText = 'catalogue_save_error';

  protected isChanged(): boolean {
    return differ(this.fields().value(), this.original());
  }

  /**
   * Trims a copy, so the field keeps the text as typed.
   */
  protected result(): T {
    const typed = this.fields().value() as T;
    return { ...typed, name: typed.name.trim() };
  }

  /**
   * Only the end of the key counts.
   */
  protected override refusedField(key: string): FieldTree<unknown> | undefined {
    return key.endsWith('already exists') ? (this.fields as FieldTree<{ name: string }>).name : undefined;
  }
}
