/*
 * Renders one custom-field widget for each entry that fieldsOf finds in the form under
 * 'other_information'. The list is computed from the property input, so it follows the form
 * without any code that refreshes it.
 */
import { Component, computed, input } from '@angular/core';
import { CustomFieldComponent } from '#widgets/forms/custom-field.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { fieldsOf, type PropertyForm } from '../property-form-rules';

/** The agency's custom fields. */
@Component({
  selector: 'property-other-information-form',
  imports: [CustomFieldComponent, FormSectionComponent],
  template: `
    <form-section heading="other_information">
      @for (field of fields(); track field) {
        <custom-field [field]="field" />
      }
    </form-section>
  `,
})
export class PropertyOtherInformationFormComponent {
  readonly property = input.required<PropertyForm>();
  protected readonly fields = computed(() => fieldsOf(this.property(), 'other_information'));
}
