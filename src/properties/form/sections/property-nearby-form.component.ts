/*
 * Edits a list of free texts, one input for each entry. The inputs are bound to the form's own
 * fields, so typing needs no handler here; only adding and removing replace the array. Rows are
 * tracked by index, so equal or empty texts can stand side by side.
 */
import { Component, input } from '@angular/core';
import { type FieldTree, FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';

/** The places near the property, as free text. */
@Component({
  selector: 'property-nearby-form',
  imports: [FormField, FormSectionComponent, InputFieldComponent, TranslatePipe],
  template: `
    <form-section heading="nearby" action="add_nearby" (act)="addNearby()">
      @for (place of nearby(); track $index) {
        <input-field [placeholder]="'nearby_example' | translate" [formField]="place">
          <button
            type="button"
            class="icon-button"
            [attr.aria-label]="('remove' | translate) + ' ' + place().value()"
            (click)="removeNearby($index)"
          >
            <i class="icon" aria-hidden="true">close</i>
          </button>
        </input-field>
      }
    </form-section>
  `,
})
export class PropertyNearbyFormComponent {
  readonly nearby = input.required<FieldTree<string[]>>();

  protected addNearby(): void {
    // The new entry is an empty string, which appears as a blank input at the end.
    this.nearby()().value.update((places) => [...places, '']);
  }

  protected removeNearby(index: number): void {
    // Later entries move up by one, so an index is valid only until the next removal.
    this.nearby()().value.update((places) => places.toSpliced(index, 1));
  }
}
