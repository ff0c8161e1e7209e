/*
 * Shows four number inputs from one table and writes each edit straight back to the shared lease
 * draft. The component keeps no copy: a value is read from the draft's lease under the field's
 * name, and a change is stored under that same name.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { type FieldValue, InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { LeaseDraft } from '../lease-draft.service';

/**
 * The names must be keys of the lease. `as const` keeps them as literals, which the lookup in the
 * template and the parameter type of `set` build on.
 */
const FIELDS = [
  { name: 'guests', label: 'lease_guests', mask: 'days' },
  { name: 'additional_guests', label: 'lease_additional_guests', mask: 'days' },
  { name: 'additional_value_guest', label: 'lease_additional_value_guest', mask: 'currency' },
  { name: 'service_fee', label: 'service_fee', mask: 'currency' },
] as const;

@Component({
  selector: 'lease-vacation-controls',
  imports: [FormSectionComponent, InputFieldComponent, TranslatePipe],
  template: `
    <form-section heading="lease_guests">
      <div class="fields">
        @for (field of fields; track field.name) {
          <input-field
            [mask]="field.mask"
            [label]="field.label | translate"
            [value]="draft.lease()[field.name]"
            (valueChange)="set(field.name, $event)"
          />
        }
      </div>
      <p class="note">{{ 'lease_guests_note' | translate }}</p>
    </form-section>
  `,
  styleUrl: '../../inputs/blocks.css',
})
export class LeaseVacationControlsComponent {
  protected readonly draft = inject(LeaseDraft);
  protected readonly fields = FIELDS;

  protected set(name: (typeof FIELDS)[number]['name'], value: FieldValue): void {
    // An emptied input stays null, because `Number(null)` would store 0 instead. Text such as '12'
    // is stored as the number 12.
    this.draft.change({ [name]: value === null ? null : Number(value) });
  }
}
