/*
 * Keeps the answers in one signal, `property_data`, which starts from the inputs and is edited
 * through the form. The chosen kind and arrangement decide which number fields are shown and how
 * many floors count, and the resulting number of units is validated. When the check passes,
 * `confirm` closes the screen with the answers and the property's identifiers.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { form, FormField, hidden, validate } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { RadioGroupComponent } from '#widgets/fields/radio-group.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { unless } from '#widgets/forms/unless';
import type { PropertyCloneSettings } from '../property-answers';

/**
 * The limit itself is allowed: 20 units on each of 50 floors make 1000 and pass, while 51 floors
 * make 1020 and fail.
 */
const MOST_UNITS = 1000;
/** The usual word before a unit's number, by the arrangement of the units. */
const COMPLEMENTS: Record<string, string> = { vertical: 'Apto.', horizontal: 'Casa', horizontal_lot: 'Lote' };

/** Asks for the settings to copy a property or to create a building's units. Its opener sends them. */
@Component({
  selector: 'property-clone-modal',
  imports: [
    FormField,
    FormFrameComponent,
    InputFieldComponent,
    RadioGroupComponent,
    SelectFieldComponent,
    SwitchFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './property-clone-modal.component.html',
  styles: `
    .card {
      display: grid;
      gap: 16px;
      padding: 16px;
    }
    .fields {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(max(140px, 30%), 1fr));
      gap: 12px;
    }
    h2 {
      margin: 0 0 4px;
      font-size: var(--text);
    }
    p {
      margin: 0;
      color: var(--ink-second);
    }
  `,
})
export class PropertyCloneModalComponent {
  readonly cloning_type = input.required<string>();
  readonly complement = input.required<string>();
  readonly unit_per_floor = input.required<number | string>();
  readonly floor_quantity = input.required<number | string>();
  readonly start_from_number = input.required<number | string>();
  readonly send_property_review = input.required<boolean>();
  readonly is_building = input.required<boolean>();
  readonly property_id = input<string>();
  readonly property_db_id = input.required<string | number>();
  readonly property_code = input.required<string>();
  readonly screen = inject<Screen<PropertyCloneSettings>>(Screen);

  /**
   * The keys of `COMPLEMENTS` double as the choices of arrangement, so a new one needs its usual
   * word there.
   */
  protected readonly availabilities = Object.keys(COMPLEMENTS);
  protected readonly kinds = computed(() =>
    ['one', 'many'].map((value) => ({ value, name: `${this.is_building() ? 'building' : 'property'}_clone_${value}` })),
  );
  /**
   * Inputs may arrive as text, hence the conversions. A later change of an input that is read here
   * computes the whole object again and drops what the user has entered.
   */
  protected readonly property_data = linkedSignal(() => ({
    cloning_type: this.cloning_type(),
    availability: 'vertical',
    property_block: '',
    complement: this.complement(),
    unit_per_floor: Number(this.unit_per_floor()),
    floor_quantity: Number(this.floor_quantity()),
    start_from_number: Number(this.start_from_number()),
    send_property_review: this.send_property_review(),
  }));
  protected readonly many = computed(() => this.property_data().cloning_type !== 'one');
  protected readonly vertical = computed(() => this.property_data().availability === 'vertical');
  /**
   * Only a vertical arrangement has floors. Otherwise the number entered earlier remains in the
   * data but counts as 1, both in `count` and in the result.
   */
  readonly #floors = computed(() => (this.vertical() ? this.property_data().floor_quantity : 1));
  protected readonly count = computed(() => this.property_data().unit_per_floor * this.#floors());
  protected readonly form = form(this.property_data, ({ unit_per_floor, floor_quantity, start_from_number }) => {
    // Hidden fields don't count towards the form's validity, so a single copy isn't held up by
    // numbers that the user can't see.
    hidden(unit_per_floor, () => !this.many());
    hidden(start_from_number, () => !this.many());
    hidden(floor_quantity, () => !this.many() || !this.vertical());
    for (const field of [unit_per_floor, floor_quantity])
      validate(field, ({ value }) => unless(value() >= 1, 'clone_at_least_one'));
    // The limit is on the product, but the message appears at the units per floor, which are shown
    // for both kinds of arrangement.
    validate(unit_per_floor, () => unless(this.count() <= MOST_UNITS, 'property_clone_too_many'));
    // Compares with null because 0 is a valid first number.
    validate(start_from_number, ({ value }) => unless(value() !== null, 'field_required'));
  });
  protected readonly attempts = new SaveAttempts(this.form, 'property-clone-form');

  /** Sets the usual complement, unless the user has typed another. */
  protected suggestComplement(availability: string): void {
    // Going from vertical to horizontal turns "Apto." into "Casa", but "Conj." stays, as it isn't
    // one of the usual words. An emptied field stays empty, too.
    if (Object.values(COMPLEMENTS).includes(this.property_data().complement))
      this.form.complement().value.set(COMPLEMENTS[availability]!);
  }

  protected confirm(): void {
    if (!this.attempts.check()) return;
    // The spread must come first, so that the trimmed block and the effective number of floors
    // replace the raw answers.
    this.screen.close({
      ...this.property_data(),
      property_block: this.property_data().property_block.trim(),
      floor_quantity: this.#floors(),
      is_building: this.is_building(),
      property_id: this.property_id(),
      property_db_id: this.property_db_id(),
      property_code: this.property_code(),
    });
  }
}
