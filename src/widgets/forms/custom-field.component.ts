import { Component, computed, inject, input } from '@angular/core';
import { type FieldTree, FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { Dates } from '#core/dates/dates.service';
import type { CustomField } from '#core/fields/custom-field';
import { choicesOf, fitsInput, inputOf, oldValueText } from '#core/fields/field-input';
import { DayFieldComponent } from '#widgets/dates/day-field.component';
import { type FieldValue, InputFieldComponent } from '#widgets/fields/input-field.component';
import { InputTextareaComponent } from '#widgets/fields/input-textarea.component';
import { OptionChipsComponent } from './option-chips.component';
import { SelectFieldComponent } from './select-field.component';

/** A configurable field with the input for its type. The value is null while the field is empty. */
@Component({
  selector: 'custom-field',
  imports: [
    DayFieldComponent,
    FormField,
    InputFieldComponent,
    InputTextareaComponent,
    OptionChipsComponent,
    SelectFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './custom-field.component.html',
  styles: `
    :host {
      display: block;
      min-inline-size: 0;
    }
  `,
})
export class CustomFieldComponent {
  readonly field = input.required<FieldTree<CustomField>>();

  readonly #dates = inject(Dates);
  protected readonly definition = computed(() => this.field()().value());
  protected readonly name = computed(() => `item${this.definition().field_id}`);
  protected readonly input = computed(() => inputOf(this.definition()));
  /**
   * The stored value doesn't fit the field, whose type the agency has changed. It is shown read-only and can be
   * cleared.
   */
  protected readonly isOld = computed(() => !fitsInput(this.definition()));
  protected readonly oldText = computed(() => oldValueText(this.definition(), (day) => this.#dates.format(day)));
  protected readonly choices = computed(() => choicesOf(this.definition()));

  /** The value's form field. The next signals give it the types that the inputs expect. */
  readonly #value = computed(() => this.field().value as FieldTree<unknown>);
  protected readonly plain = computed(() => this.#value() as FieldTree<FieldValue>);
  protected readonly text = computed(() => this.#value() as FieldTree<string | null>);
  protected readonly list = computed(() => this.#value() as FieldTree<string | string[] | null>);
}
