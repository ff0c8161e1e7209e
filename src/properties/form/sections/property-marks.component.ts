/*
 * Gathers switches from two sources in one section: custom fields, found by their kind, and fixed
 * fields of the property. All of them work on the same form, so this component keeps no state of
 * its own. The "inactive" switch shows the opposite of the stored field: it is on while active is
 * false, and both reading and writing negate the value.
 */
import { Component, input } from '@angular/core';
import { FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { REVIEW_DAYS } from '../../property';
import type { PropertyForm } from '../property-form-rules';
import { FieldSwitchesComponent } from './field-switches.component';

/** The fields of a property that are on or off. */
@Component({
  selector: 'property-marks',
  imports: [FieldSwitchesComponent, FormField, FormSectionComponent, SwitchFieldComponent, TranslatePipe],
  template: `
    <form-section>
      <div>
        <field-switches kind="with_plaque" [property]="property()" />
        <field-switches kind="exclusivity" [property]="property()" />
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
  /**
   * Templates can read only members of the component, so the imported constant is exposed here to
   * become part of the switch's description.
   */
  protected readonly propertyUpdateEverty = REVIEW_DAYS;
}
