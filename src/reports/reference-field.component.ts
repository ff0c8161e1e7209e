import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';

export interface Choice {
  /** A translation key, or the agency's own words. */
  name: string;
  /** What is stored. */
  reference: string;
}

/** Choices that are stored as they are named, or under the key that the function gives. */
export const choicesOf = (references: readonly string[], nameOf = (reference: string) => reference): Choice[] =>
  references.map((reference) => ({ name: nameOf(reference), reference }));

/** One of a list whose entries are shown by one word and stored by another. */
@Component({
  selector: 'reference-field',
  imports: [SelectFieldComponent, TranslatePipe],
  template: `
    <select-field
      [label]="label() | translate"
      [items]="choices()"
      [value]="name()"
      [disabled]="!choices().length"
      (chosen)="$event.reference === value() || chosen.emit($event)"
    />
  `,
  host: { style: 'display: block; min-inline-size: 0' },
})
export class ReferenceFieldComponent {
  /** A translation key. */
  readonly label = input.required<string>();
  readonly choices = input.required<readonly Choice[]>();
  readonly value = input.required<string>();
  /** Shown while the value is none of the choices. */
  readonly otherwise = input<string>();
  /** Only a change is told. */
  readonly chosen = output<Choice>();

  protected readonly name = computed(
    () => this.choices().find(({ reference }) => reference === this.value())?.name ?? this.otherwise() ?? null,
  );
}
