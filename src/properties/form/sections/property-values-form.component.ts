import { Component, computed, input } from '@angular/core';
import { FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { CustomFieldComponent } from '#widgets/forms/custom-field.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { OptionChipsComponent } from '#widgets/forms/option-chips.component';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { fieldsOf, type PropertyForm } from '../property-form-rules';
import { MarkupTextComponent } from '../site-texts/markup-text.component';

/** The property's prices and costs. */
@Component({
  selector: 'property-values-form',
  imports: [
    CustomFieldComponent,
    FormField,
    FormSectionComponent,
    InputFieldComponent,
    MarkupTextComponent,
    OptionChipsComponent,
    SelectFieldComponent,
    SwitchFieldComponent,
    TranslatePipe,
  ],
  template: `
    @let form = property();
    @let hint = 'form_value_warning' | translate;
    <form-section heading="form_title_sale">
      <div class="row">
        <input-field
          class="wide"
          mask="currency"
          [label]="'sale_value' | translate"
          [helperText]="hint"
          [formField]="form.sale_value"
        />
        <select-field
          class="wide"
          clearable
          [label]="'property_situation' | translate"
          [items]="situations"
          [formField]="form.property_situation"
        />
      </div>
    </form-section>
    <form-section heading="form_title_rent">
      <div class="row">
        <input-field
          class="wide"
          mask="currency"
          [label]="'rental_value' | translate"
          [helperText]="hint"
          [formField]="form.rental_value"
        />
        <switch-field class="wide" [label]="'vacation_rental' | translate" [formField]="form.vacation_rental" />
        @if (form.vacation_rental().value()) {
          <input-field
            mask="days"
            [label]="'vacation_rental_guests' | translate"
            [formField]="form.vacation_rental_guests"
          />
          <input-field mask="currency" [label]="'service_fee' | translate" [formField]="form.service_fee" />
          <input-field
            class="wide"
            mask="days"
            [label]="'vacation_charge_additional_guests' | translate"
            [formField]="form.vacation_charge_additional_guests"
          />
          <input-field
            class="wide"
            mask="currency"
            [label]="'vacation_additional_value_guest' | translate"
            [formField]="form.vacation_additional_value_guest"
          />
          <markup-text class="double" field="house_rules" [property]="form" />
        }
      </div>
      @if (guarantees().length) {
        <option-chips
          multiple
          translated
          [label]="'rental_guarantee' | translate"
          [options]="guaranteeNames()"
          [value]="propertyGuarantees()"
          (valueChange)="accept($event)"
        />
      }
    </form-section>
    @if (costs().length) {
      <form-section heading="additional_values">
        <div class="row three">
          @for (cost of costs(); track cost) {
            <!-- On phones, half the width would cut off a longer name. -->
            <custom-field [class.wide]="(cost().value().name | translate).length > 16" [field]="cost" />
          }
        </div>
      </form-section>
    }
  `,
  styleUrl: './sections.css',
  styles: `
    :host {
      display: grid;
      gap: inherit;
    }
    switch-field {
      padding: 6px 0 0 12px;
    }
  `,
})
export class PropertyValuesFormComponent {
  readonly property = input.required<PropertyForm>();
  protected readonly situations = ['with_deed', 'without_deed', 'property_financed', 'property_in_probate'];
  protected readonly costs = computed(() => fieldsOf(this.property(), 'additional_values'));
  protected readonly guarantees = computed(() => fieldsOf(this.property(), 'guarantee'));
  protected readonly guaranteeNames = computed(() => this.guarantees().map((field) => field().value().name));
  protected readonly propertyGuarantees = computed(() =>
    this.guarantees().flatMap((field) => (field().value().value ? field().value().name : [])),
  );

  protected accept(names: string | string[] | null): void {
    for (const field of this.guarantees()) {
      const { name, value } = field().value();
      const accepted = [names].flat().includes(name);
      if (accepted !== !!value) field().value.update((entry) => ({ ...entry, value: accepted || null }));
    }
  }
}
