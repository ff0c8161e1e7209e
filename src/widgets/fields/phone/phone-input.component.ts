/*
 * Edits one phone entry with its country, number and type. `contactPhone` reads from `phone` if
 * that is set and otherwise from `value`, and `#edit` writes the changed copy back to the same
 * one. A country from the menu, a paste or a typed "+" number goes through `#setNumber`, which
 * formats the number for that country. Errors come from the inputs and from the form's own field
 * for the number.
 */
import { booleanAttribute, Component, computed, inject, input, model, output, signal } from '@angular/core';
import { type FieldTree, FORM_FIELD, type FormValueControl, type ValidationError } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { phoneFault, writeWhole } from '#core/masks/phone-reading';
import { Navigation } from '#core/navigation/navigation.service';
import type { PhoneEntry } from '#core/user/user-profile';
import { type Country, splitPhone } from './countries';
import { phoneMask } from './phone-mask';
import { InputAutocompleteComponent } from '../suggestions/input-autocomplete.component';
import { type FieldValue, InputFieldComponent } from '../input-field.component';

/**
 * The shared default of `value`. Edits copy the entry, so this object must never be changed in
 * place.
 */
const NO_PHONE: PhoneEntry = { country_code: '', number: '', type: '', alpha2Code: '' };
const TYPES = ['cellphone', 'residential', 'commercial'];

/**
 * A phone with its country, number and type, and the button that adds or removes a row. Edits `phone`, or the `value`
 * of a form field. Numbers are stored in the format of their country.
 */
@Component({
  selector: 'phone-input',
  imports: [InputAutocompleteComponent, InputFieldComponent, TranslatePipe],
  templateUrl: './phone-input.component.html',
  styleUrl: './phone-input.component.css',
})
export class PhoneInputComponent implements FormValueControl<PhoneEntry> {
  readonly value = model<PhoneEntry>(NO_PHONE);
  readonly phone = model<PhoneEntry>();
  readonly index = input(0);
  readonly readonly = input(false, { transform: booleanAttribute });
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly required = input(false, { transform: booleanAttribute });
  readonly errors = input<readonly ValidationError.WithOptionalFieldTree[]>([]);
  readonly touched = input(false);
  /** More phone types: translation keys or texts. */
  readonly additionalTypes = input<readonly string[]>([]);
  readonly displayTypes = input(false, { transform: booleanAttribute });
  /** Hides the button that adds another phone. */
  readonly single = input(false, { transform: booleanAttribute });
  readonly addPhone = output<void>();
  readonly removePhone = output<number>();
  readonly touch = output<void>();
  readonly blurred = output<void>({ alias: 'blur' });

  readonly #navigation = inject(Navigation);
  /**
   * `self` takes a form field on this very element and not one further out. It is null where the
   * component is used without a form, and the signals below then rely on the inputs.
   */
  readonly #formField = inject(FORM_FIELD, { optional: true, self: true });
  /** Forms validate the number, not the whole entry. */
  readonly #number = computed(() => (this.#formField?.field() as FieldTree<PhoneEntry> | undefined)?.number());
  protected readonly needsNumber = computed(() => this.required() || !!this.#number()?.required());
  protected readonly allErrors = computed(() => [...this.errors(), ...(this.#number()?.errors() ?? [])]);
  protected readonly contactPhone = computed(() => this.phone() ?? this.value());
  /**
   * Each edit makes a new entry, but an equal code stops the change here, so `mask` keeps the same
   * object while the user types digits.
   */
  readonly #countryCode = computed(() => this.contactPhone().country_code);
  protected readonly mask = computed(() => phoneMask(this.#countryCode()));
  protected readonly typing = signal(false);
  /**
   * A warning, such as for a missing area code. The phone can still be saved, since many old records have such numbers.
   */
  protected readonly doubt = computed(() => {
    const { number, country_code } = this.contactPhone();
    // Gives an empty text while the user is typing and for an empty number, so neither shows a
    // warning.
    return (!this.typing() && number && phoneFault(number, country_code)) || '';
  });
  protected readonly permitChange = computed(() => !this.readonly() && !this.disabled());
  protected readonly phoneTypes = computed(() =>
    [...TYPES, ...this.additionalTypes()].map((type) => ({ value: type, display_value: type })),
  );

  protected async showCountryMenu(event: Event): Promise<void> {
    // Read before the first `await`, because the browser clears `currentTarget` once the event has
    // been dispatched.
    const element = event.currentTarget as Element;
    const { CountryMenuComponent } = await import('./country-menu.component');
    const country = await this.#navigation.openPopover(
      CountryMenuComponent,
      { selected: this.contactPhone().alpha2Code },
      { element },
    );
    // Closing the menu without a choice changes nothing. A chosen country formats the existing
    // number anew.
    if (country) this.#setNumber(this.contactPhone().number, country);
  }

  protected setNumber(value: FieldValue): void {
    const number = String(value ?? '');
    const abroad = number.startsWith('+') ? splitPhone(number) : undefined;
    // "+5511987654321" becomes Brazil with the digits "11987654321". A lone "+55" has no digits
    // left and stays as typed, so that the user can go on.
    if (abroad?.digits) this.#setNumber(abroad.digits, abroad.country);
    else this.#edit({ number });
  }

  /** A pasted number with a country code also sets the country. */
  protected onPaste(event: ClipboardEvent): void {
    // Where changes aren't permitted or the text has no country code, the browser handles the
    // paste as usual.
    const found = this.permitChange() && splitPhone(event.clipboardData?.getData('text') ?? '');
    if (!found) return;
    // Otherwise the browser would insert the pasted text as well.
    event.preventDefault();
    event.stopPropagation();
    this.#setNumber(found.digits, found.country);
  }

  protected setPhoneType(type: string | null): void {
    this.#edit({ type: type ?? '' });
  }

  protected leave(): void {
    // Ends the typing state, so that `doubt` may now show its warning.
    this.typing.set(false);
    this.touch.emit();
    this.blurred.emit();
  }

  #setNumber(number: string, { alpha2Code, country_code }: Country): void {
    // Country and number change in one edit, so no reader sees the old number with the new code.
    // An empty number stays empty and isn't formatted.
    this.#edit({ alpha2Code, country_code, number: number && writeWhole(number, country_code) });
  }

  #edit(changes: Partial<PhoneEntry>): void {
    // Keeps the fields that aren't in `changes`, such as the type when the number changes. It has
    // to be a new object, because a signal ignores being set to the same one.
    const edited = { ...this.contactPhone(), ...changes };
    if (this.phone()) this.phone.set(edited);
    else this.value.set(edited);
  }
}
