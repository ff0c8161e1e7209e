import { Component, computed, input, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import type { FieldErrors } from './faults';

/** A choice among stored words, each shown by the text whose key is the prefix and the word. */
@Component({
  selector: 'choice-field',
  imports: [SelectFieldComponent, TranslatePipe],
  template: `
    <select-field
      [label]="label() | translate"
      [items]="items()"
      [disabled]="disabled()"
      [errors]="errors()"
      [value]="value() ? prefix() + value() : null"
      (chosen)="value.set($event.word)"
    />
  `,
  styles: ':host { display: block }',
})
export class ChoiceFieldComponent<T extends string> {
  readonly value = model.required<T>();
  readonly options = input.required<readonly T[]>();
  /** These are listed, but can't be chosen. */
  readonly unavailable = input<readonly T[]>([]);
  readonly prefix = input('');
  /** A translation key. */
  readonly label = input.required<string>();
  readonly disabled = input(false);
  readonly errors = input<FieldErrors>([]);

  protected readonly items = computed(() =>
    this.options().map((word) => ({ word, name: this.prefix() + word, disabled: this.unavailable().includes(word) })),
  );
}
