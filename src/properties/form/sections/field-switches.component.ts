/*
 * Shows one switch for each custom field whose configured value type equals the given kind. The
 * list is computed from the form's value and a toggle is written back into that value, so the form
 * is the only place that holds the state. When no field matches, the host element stays empty and
 * its style hides it.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { allFields, withFieldValue } from '#core/fields/custom-field';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import type { PropertyForm } from '../property-form-rules';

/**
 * The keys are compared with a field's value type, and the values are the translation keys of the
 * labels.
 */
const LABELS = {
  high_standard: 'high_standard',
  with_plaque: 'property with plaque',
  exclusivity: 'exclusivity',
};

/** The custom fields that are on or off, found by the kind of their value. */
@Component({
  selector: 'field-switches',
  imports: [SwitchFieldComponent, TranslatePipe],
  template: `
    @for (field of fields(); track field.field_id) {
      <switch-field
        [label]="labels[kind()] | translate"
        [checked]="!!field.value"
        (checkedChange)="set(field.field_id, $event)"
      />
    }
  `,
  styles: `
    :host {
      display: block;
    }
    :host(:empty) {
      display: none;
    }
  `,
})
export class FieldSwitchesComponent {
  readonly property = input.required<PropertyForm>();
  readonly kind = input.required<keyof typeof LABELS>();
  protected readonly labels = LABELS;
  protected readonly fields = computed(() =>
    allFields(this.property()().value().fields).filter(({ configuration }) => configuration.typevalue === this.kind()),
  );

  protected set(fieldId: string, value: boolean): void {
    // A record without custom fields starts from an empty object.
    this.property()().value.update((one) => ({ ...one, fields: withFieldValue(one.fields ?? {}, fieldId, value) }));
  }
}
