/*
 * Puts the field components on one page, each bound to a signal that holds its plain value. The
 * values start filled in, so that masks, rules and long texts can be seen without typing. A signal
 * form at the centre validates one contact object, and a computed state exposes that object
 * together with its validity. Changes to lists replace the whole array, since signals notify their
 * readers only when the reference changes. A second, smaller component holds some of the same
 * fields and is opened in a popover.
 */
import { JsonPipe } from '@angular/common';
import { Component, computed, inject, signal } from '@angular/core';
import { disabled, email, form, FormField, max, required } from '@angular/forms/signals';
import { readChoice, writeChoice } from '#core/choices/local-choices';
import { agencyCurrency } from '#core/choices/shared-choices';
import { Navigation } from '#core/navigation/navigation.service';
import type { PhoneEntry } from '#core/user/user-profile';
import { confirmPassword } from '#core/validation/form-rules';
import { OptionChipsComponent } from '#widgets/forms/option-chips.component';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { DisableControlDirective } from './disable-control.directive';
import { TextFieldHelperTextDirective } from './helper-text.directive';
import { InputAutocompleteComponent } from './suggestions/input-autocomplete.component';
import { InputCheckboxComponent } from './input-checkbox.component';
import { type FieldValue, InputFieldComponent } from './input-field.component';
import { InputIconComponent } from './input-icon.component';
import { InputItemComponent } from './input-item.component';
import { InputTextareaComponent } from './input-textarea.component';
import { InputValueCurrencyComponent } from './input-value-currency.component';
import type { AutocompleteOption } from './suggestions/option-finder';
import type { FieldMask } from './masks/field-masks';
import { brazilianPhoneMask } from './phone/phone-mask';
import { PhoneInputComponent } from './phone/phone-input.component';
import { RadioGroupComponent } from './radio-group.component';
import { TextareaAutoResizeDirective } from './textarea-auto-resize.directive';
import { ValidatedTextInputComponent } from './validated-text-input.component';

/**
 * Repeated in turn to build the long list of streets; the house number tells the repeats apart.
 */
const STREETS = [
  'Alameda Lorena',
  'Rua Augusta',
  'Rua dos Pinheiros',
  'Avenida São João',
  'Rua Oscar Freire',
  'Rua Harmonia',
  'Travessa Itaú',
  'Rua Apinajés',
];
const CITIES = ['Santo André', 'Santos', 'São Bernardo do Campo', 'São Paulo', 'São Vicente', 'Sorocaba'];
/**
 * The text serves as both value and label, so a field bound to the value holds exactly what the
 * list shows.
 */
const option = (text: string): AutocompleteOption => ({ value: text, display_value: text });
/**
 * A function rather than a constant, so that the form and each added row get an object of their
 * own.
 */
const blankPhone = (): PhoneEntry => ({ country_code: '+55', alpha2Code: 'br', number: '', type: '' });

@Component({
  selector: 'fields-showcase',
  imports: [
    DisableControlDirective,
    FormField,
    InputAutocompleteComponent,
    InputCheckboxComponent,
    InputFieldComponent,
    InputIconComponent,
    InputItemComponent,
    InputTextareaComponent,
    InputValueCurrencyComponent,
    JsonPipe,
    OptionChipsComponent,
    PhoneInputComponent,
    RadioGroupComponent,
    SelectFieldComponent,
    SwitchFieldComponent,
    TextareaAutoResizeDirective,
    TextFieldHelperTextDirective,
    ValidatedTextInputComponent,
  ],
  templateUrl: './fields.showcase.html',
  styleUrl: './fields.showcase.css',
})
export class FieldsShowcase {
  readonly #navigation = inject(Navigation);
  protected readonly currencies = ['BRL', 'USD', 'EUR'];
  /**
   * Read once, at creation. Later changes reach this signal only through `useCurrency`.
   */
  protected readonly currency = signal(readChoice(agencyCurrency) ?? 'BRL');

  /**
   * Values are plain, and the field formats them: the digits 52998224725 appear as 529.982.247-25.
   * Documents and postal codes are strings, because a number would lose the leading zero of
   * 01310100. `mask` takes a name or a ready mask object; an entry with an object carries an `id`,
   * since the object has no name to go by.
   */
  protected readonly masks: {
    id?: string;
    mask: string | FieldMask;
    label: string;
    value: ReturnType<typeof signal<FieldValue>>;
    validation?: string;
  }[] = [
    { mask: 'currency', label: 'Sale value', value: signal<FieldValue>(1234567.5) },
    { mask: 'percentage', label: 'Commission', value: signal<FieldValue>(7.5) },
    { mask: 'propertyArea', label: 'Useful area', value: signal<FieldValue>(85.5) },
    { mask: 'days', label: 'Days', value: signal<FieldValue>(30) },
    { mask: 'cpf', label: 'CPF', value: signal<FieldValue>('52998224725'), validation: 'cpf' },
    { mask: 'cnpj', label: 'CNPJ', value: signal<FieldValue>('11222333000181'), validation: 'cnpj' },
    { id: 'phoneBr', mask: brazilianPhoneMask, label: 'Mobile phone', value: signal<FieldValue>('11981142050') },
    { mask: 'postalCode', label: 'CEP', value: signal<FieldValue>('01310100') },
    { mask: 'date', label: 'Birthday', value: signal<FieldValue>('1984-05-17') },
  ];
  protected readonly text = signal('Alexandre Camargo Neto');
  protected readonly empty = signal<FieldValue>('');
  protected readonly site = signal<FieldValue>('kavori');
  protected readonly rooms = signal<FieldValue>(3);
  protected readonly months = signal<FieldValue>(12);
  protected readonly fine = signal<FieldValue>(2);
  protected readonly balance = signal<number | null>(-350);
  protected readonly password = signal<FieldValue>('kavori');
  protected readonly locked = signal(true);

  protected readonly note = signal<string | null>('Chaves na portaria.');
  /**
   * Twelve numbered lines, from "1." to "12.", give a text area more than a few rows to hold.
   */
  protected readonly longNote = signal<string | null>(
    Array.from({ length: 12 }, (_, i) => `${i + 1}. Vistoria do imóvel`).join('\n'),
  );

  /**
   * The index picks the street by remainder and gives the house number: 0 becomes "Alameda Lorena,
   * 1" and 8 becomes "Alameda Lorena, 9". The numbers run from 1 to 2000, so no two options are
   * equal.
   */
  protected readonly streets = Array.from({ length: 2000 }, (_, i) =>
    option(`${STREETS[i % STREETS.length]}, ${i + 1}`),
  );
  protected readonly street = signal<string | null>('');
  protected readonly functions = ['cellphone', 'residential', 'commercial'].map(option);
  protected readonly kind = signal<string | null>('commercial');
  /**
   * Must stay below `functions`, because field initializers run in order. It offers the same
   * values in the shape with `name`.
   */
  protected readonly kinds = this.functions.map(({ value }) => ({ value, name: value }));
  protected readonly contracts = [
    { value: 12, name: '12 months' },
    { value: 30, name: '30 months' },
  ];
  protected readonly rents = signal(true);
  protected readonly sells = signal(false);
  protected readonly city = signal<string | null>('');
  protected readonly cities = signal<readonly string[]>([]);
  protected readonly heard = signal('');
  /** Short texts take longer, so that an outdated answer arrives late. */
  protected readonly findCities = async (text: string): Promise<AutocompleteOption[]> => {
    // "San" waits 1200 ms and "Sant" only 100 ms, so when typed quickly the answer for "San" comes
    // last.
    await new Promise((resolve) => setTimeout(resolve, text.length < 4 ? 1200 : 100));
    // Rejects after the wait, to show how a field deals with a failed search. The match is
    // case-sensitive.
    if (text.startsWith('erro')) throw new Error('No connection');
    // Ignores case but not accents: "são" finds three cities, "sao" none. An empty text finds all
    // six.
    return CITIES.filter((city) => city.toLowerCase().startsWith(text.toLowerCase())).map(option);
  };

  protected readonly phones = signal<PhoneEntry[]>([
    { country_code: '+55', alpha2Code: 'br', number: '(11) 98114-2050', type: 'cellphone' },
    { country_code: '+351', alpha2Code: 'pt', number: '912 345 678', type: 'commercial' },
  ]);

  /**
   * The form reads and writes this signal directly, so there is no second copy to keep in step.
   */
  protected readonly contact = signal({
    name: '',
    email: '',
    income: null as number | null,
    discount: 12,
    notes: '',
    phone: blankPhone(),
    password: '',
    again: '',
    contract: null as number | null,
    agrees: false,
  });
  protected readonly contactForm = form(this.contact, (path) => {
    required(path.name);
    required(path.email);
    required(path.phone.number);
    // The contract starts as null, which counts as missing until one is chosen.
    required(path.contract);
    // For `required`, false counts as missing, so the box must be ticked.
    required(path.agrees);
    // An empty address passes this rule; `required` above catches it.
    email(path.email);
    // The discount starts at 12, so this error is there from the beginning.
    max(path.discount, 10);
    // `valueOf` is tracked: notes open as soon as the name has a character and close again when it
    // is emptied.
    disabled(path.notes, ({ valueOf }) => !valueOf(path.name));
    confirmPassword(path.password, path.again);
  });
  protected readonly recovery = signal('');
  protected readonly description = signal('');
  protected readonly isSent = signal(false);
  /**
   * `valid` comes before the spread, so a contact property of that name would replace it.
   */
  protected readonly state = computed(() => ({ valid: this.contactForm().valid(), ...this.contact() }));

  protected useCurrency(code: string): void {
    // Stores the choice for its other readers; the signal below updates this page, which does not
    // read the store again.
    writeChoice(agencyCurrency, code);
    this.currency.set(code);
  }

  /** Collects the chosen cities and empties the field. */
  protected addCity({ value }: AutocompleteOption): void {
    this.cities.update((cities) => [...cities, value]);
    this.city.set('');
  }

  protected setPhone(index: number, phone: PhoneEntry | undefined): void {
    // Without a phone, or with an index outside the list, the entries stay as they are.
    this.phones.update((phones) => phones.map((old, i) => (i === index && phone ? phone : old)));
  }

  protected addPhone(): void {
    this.phones.update((phones) => [...phones, blankPhone()]);
  }

  protected removePhone(index: number): void {
    // `toSpliced` returns a copy; `splice` would change the array in place and the signal would
    // not notify.
    this.phones.update((phones) => phones.toSpliced(index, 1));
  }

  protected openInPopover(event: Event): void {
    // The popover's class is declared further down, which works because it is read only when this
    // method runs.
    void this.#navigation.openPopover(FieldsInPopover, {}, { event });
  }
}

/** The same fields in a small popover, as in filters. */
@Component({
  selector: 'fields-in-popover',
  imports: [InputAutocompleteComponent, InputFieldComponent],
  template: `
    <input-field label="From" mask="currency" [(value)]="from" />
    <input-autocomplete
      label="Kind"
      [dataSource]="kinds"
      [showAllItemsOnFocus]="true"
      [arrowDropdown]="true"
      [(value)]="kind"
    />
  `,
  styles: `
    :host {
      display: grid;
      gap: 12px;
      inline-size: 260px;
      padding: 16px;
    }
  `,
})
class FieldsInPopover {
  /**
   * Null leaves the currency field empty, where 0 would be shown as an amount.
   */
  protected readonly from = signal<FieldValue>(null);
  protected readonly kind = signal<string | null>('');
  protected readonly kinds = ['cellphone', 'residential', 'commercial'].map(option);
}
