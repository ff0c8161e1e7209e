/*
 * Shows the sale, rental and additional cost sections of a property form, with widgets bound
 * straight to the form's field trees. The inputs for vacation rentals exist only while that switch
 * is on. Costs and guarantees are custom fields: each cost gets a currency input, while the
 * guarantees are condensed into one picker whose text lists the accepted ones. A dialog changes
 * them, and writing to the field trees refreshes that text through the computed signals.
 */
import { Component, computed, inject, input } from '@angular/core';
import { type FieldTree, FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { Dialogs } from '#core/dialogs/dialogs.service';
import type { CustomField, FieldGroups } from '#core/fields/custom-field';
import { TranslateUtils } from '#core/language/translate-utils';
import { type FieldValue, InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { PickerFieldComponent } from '#widgets/forms/picker-field.component';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { fieldsOf, type PropertyForm } from '../property-form-rules';
import { MarkupTextComponent } from '../site-texts/markup-text.component';

/** The property's prices and costs. */
@Component({
  selector: 'property-values-form',
  imports: [
    FormField,
    FormSectionComponent,
    InputFieldComponent,
    MarkupTextComponent,
    PickerFieldComponent,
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
            mask="wholeNumber"
            [label]="'vacation_rental_guests' | translate"
            [formField]="form.vacation_rental_guests"
          />
          <input-field mask="currency" [label]="'service_fee' | translate" [formField]="form.service_fee" />
          <input-field
            class="wide"
            mask="wholeNumber"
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
        <picker-field
          [label]="'rental_guarantee' | translate"
          [text]="propertyGuarantees()"
          (asked)="openGaranteesOptions()"
        />
      }
    </form-section>
    <form-section heading="additional_values">
      <div class="row three">
        @for (cost of costs(); track cost) {
          @let label = cost().value().name | translate;
          <!-- On phones, half the width would cut off a longer name. -->
          <input-field
            mask="currency"
            [class.wide]="label.length > 16"
            [controlName]="cost().value().field_id"
            [label]="label"
            [formField]="amountOf(cost)"
          />
        }
      </div>
    </form-section>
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

  readonly #dialogs = inject(Dialogs);
  readonly #texts = inject(TranslateUtils);
  protected readonly situations = ['with_deed', 'without_deed', 'property_financed', 'property_in_probate'];
  protected readonly costs = computed(() => fieldsOf(this.property(), 'additional_values'));
  /** The first field of a row is the guarantee. */
  protected readonly guarantees = computed(() => {
    // The group may be absent from the form. The list is then empty, and the template leaves the
    // picker out.
    const rows = (this.property().fields as FieldTree<FieldGroups>)['guarantee'];
    // Slicing instead of taking index 0 lets an empty row contribute nothing: the rows [a, b], []
    // and [c] give [a, c].
    return rows ? [...rows].flatMap((row) => [...row].slice(0, 1)) : [];
  });
  /**
   * Any truthy value counts as accepted. The list serves both the picker's text and the dialog's
   * preselection.
   */
  readonly #accepted = computed(() => this.guarantees().filter((field) => field().value().value));
  protected readonly propertyGuarantees = computed(() =>
    this.#accepted()
      .map((field) => this.#texts.getTranslation(field().value().name))
      .join(', '),
  );

  /**
   * Here cost.value is the child tree of the custom field's own property called value, whereas
   * cost().value would be the signal holding the whole custom field. The casts change the type
   * alone.
   */
  protected amountOf(cost: FieldTree<CustomField>): FieldTree<FieldValue> {
    return cost.value as FieldTree<unknown> as FieldTree<FieldValue>;
  }

  /**
   * The choices carry the field trees themselves as values, so the answer can be matched to the
   * guarantees by identity.
   */
  protected async openGaranteesOptions(): Promise<void> {
    const choices = this.guarantees().map((field) => ({ value: field, name: field().value().name }));
    const accepted = await this.#dialogs.chooseSeveral({ title: 'rental_guarantee' }, choices, this.#accepted());
    // An empty array is truthy and passes this check, so an answer without any choice clears every
    // accepted guarantee, while a missing answer changes nothing.
    if (!accepted) return;
    for (const field of this.guarantees()) {
      const isAccepted = accepted.includes(field);
      // Writes only where the state differs, so a guarantee that stays accepted keeps the value it
      // had. A deselected one gets null, not false: if A was accepted and the answer is [B], A
      // becomes null, B becomes true and an unaccepted C isn't touched.
      if (isAccepted !== !!field().value().value)
        field().value.update((entry) => ({ ...entry, value: isAccepted || null }));
    }
  }
}
