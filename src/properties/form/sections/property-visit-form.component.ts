/*
 * Binds two of the form's fields, the switch for visits with a realtor only and the visit time, to
 * their widgets. The component has no state of its own: the widgets write into the field trees of
 * the property input, so the parent's form has each edit without an event.
 */
import { Component, input } from '@angular/core';
import { FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import type { PropertyForm } from '../property-form-rules';

/** The conditions for visits. */
@Component({
  selector: 'property-visit-form',
  imports: [FormField, FormSectionComponent, InputFieldComponent, SwitchFieldComponent, TranslatePipe],
  template: `
    <form-section heading="visits">
      <switch-field [label]="'visit only realtor' | translate" [formField]="property().visit_only_realtor" />
      <input-field
        [label]="'visit_time' | translate"
        [placeholder]="'visit_time_example' | translate"
        [formField]="property().visit_time"
      />
    </form-section>
  `,
})
export class PropertyVisitFormComponent {
  readonly property = input.required<PropertyForm>();
}
