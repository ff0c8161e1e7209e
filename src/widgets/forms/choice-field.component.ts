import { Component, computed, input, model } from '@angular/core';
import type { ValidationError } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { SelectFieldComponent } from './select-field.component';

export interface Choice<T extends string = string> {
  /** A translation key, or a text of the agency. */
  name: string;
  /** The stored value. */
  reference: T;
  /** An entry without a name is shown by its picture, and named by its type. */
  image?: string | undefined;
  type?: string;
}

/** Makes choices from stored values. `nameOf` gives their translation keys; by default the values themselves. */
export const choicesOf = (references: readonly string[], nameOf = (reference: string) => reference): Choice[] =>
  references.map((reference) => ({ name: nameOf(reference), reference }));

/**
 * A select for values that are stored in one form and shown in another. For a plain word it shows the translation of
 * `prefix` and the word.
 *
 *     <choice-field label="billing_mode" prefix="lease_billing_mode_" [options]="['normal', 'early']" [(value)]="mode" />
 */
@Component({
  selector: 'choice-field',
  imports: [SelectFieldComponent, TranslatePipe],
  template: `
    <select-field
      [label]="label() | translate"
      [placeholder]="placeholder() | translate"
      [items]="items()"
      [disabled]="disabled() || !items().length"
      [errors]="errors()"
      [listClass]="listClass()"
      [value]="shown()"
      (chosen)="value.set($event.reference)"
    />
  `,
  styles: ':host { display: block; min-inline-size: 0 }',
})
export class ChoiceFieldComponent<T extends string> {
  readonly value = model.required<T>();
  readonly options = input.required<readonly (T | Choice<T>)[]>();
  /** Options that are listed but can't be chosen. */
  readonly unavailable = input<readonly T[]>([]);
  readonly prefix = input('');
  /** A translation key. */
  readonly label = input.required<string>();
  /** Shown while the value isn't among the options. */
  readonly otherwise = input<string>();
  /** A translation key. */
  readonly placeholder = input('');
  readonly disabled = input(false);
  /** The CSS class of the list. */
  readonly listClass = input('popover-default');
  readonly errors = input<readonly ValidationError.WithOptionalFieldTree[]>([]);

  protected readonly items = computed(() =>
    this.options()
      .map((option) => (typeof option === 'string' ? { name: this.prefix() + option, reference: option } : option))
      .map((choice) => ({ ...choice, disabled: this.unavailable().includes(choice.reference) })),
  );
  protected readonly shown = computed(() => {
    const value = this.value();
    // A word has its translation even if it is no longer an option.
    if (typeof this.options()[0] === 'string') return value ? this.prefix() + value : null;
    const item = this.items().find(({ reference }) => reference === value);
    return item?.name || (item?.type ?? this.otherwise() ?? null);
  });
}
