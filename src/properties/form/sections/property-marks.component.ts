import { Component, computed, input } from '@angular/core';
import { FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { allFields, withFieldValue } from '#core/fields/custom-field';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { REVIEW_DAYS } from '../../property';
import type { PropertyForm } from '../property-form-rules';

/** The labels of fields that are on or off, by the kind of their value. */
const MARKS: Record<string, string> = {
  high_standard: 'high_standard',
  with_plaque: 'property with plaque',
  exclusivity: 'exclusivity',
};

/** The fields of a property that are on or off. */
@Component({
  selector: 'property-marks',
  imports: [FormField, FormSectionComponent, SwitchFieldComponent, TranslatePipe],
  template: `
    <form-section>
      <div>
        @for (mark of marks(); track mark.field_id) {
          <switch-field
            [label]="mark.label | translate"
            [checked]="!!mark.value"
            (checkedChange)="set(mark.field_id, $event)"
          />
        }
        <switch-field
          name="inactive"
          [label]="'inactive' | translate"
          [checked]="!property().active().value()"
          (checkedChange)="property().active().value.set(!$event)"
        />
        <switch-field
          [label]="'property_outdated_title' | translate"
          [description]="
            ('property_outdated_subtitle' | translate) +
            ' ' +
            propertyUpdateEverty +
            ' ' +
            ('property_outdated_subtitle_complement' | translate)
          "
          [formField]="property().send_owner_property_review"
        />
      </div>
    </form-section>
  `,
})
export class PropertyMarksComponent {
  readonly property = input.required<PropertyForm>();
  protected readonly propertyUpdateEverty = REVIEW_DAYS;
  protected readonly marks = computed(() =>
    allFields(this.property()().value().fields).flatMap((field) => {
      const label = MARKS[field.configuration.typevalue];
      return label ? { ...field, label } : [];
    }),
  );

  protected set(fieldId: string, value: boolean): void {
    this.property()().value.update((one) => ({ ...one, fields: withFieldValue(one.fields ?? {}, fieldId, value) }));
  }
}
