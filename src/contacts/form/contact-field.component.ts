/*
 * Chooses an input for a configurable field from the field's own definition and binds it to the
 * form. The signal form's field tree is the only store of the value: the computed members here
 * derive the widget and choices from it, or hand on the same value node under the type that an
 * input expects. The whole contact form is passed in as well, because the link for checking a tax
 * number also needs the birthday, which is a different field.
 */
import { Component, computed, inject, input } from '@angular/core';
import { type FieldTree, FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { type CustomField, findField } from '#core/fields/custom-field';
import type { SocialNetworkEntry } from '#core/utils/contact-entries';
import { DateTimePickerComponent } from '#widgets/dates/date-time-picker.component';
import { InputDatePickerComponent } from '#widgets/dates/input-date-picker.component';
import { InputAutocompleteComponent } from '#widgets/fields/input-autocomplete.component';
import { type FieldValue, InputFieldComponent } from '#widgets/fields/input-field.component';
import { InputTextareaComponent } from '#widgets/fields/input-textarea.component';
import { SocialNetworkInputComponent } from '../inputs/social-network-input.component';
import type { ContactForm } from './contact-rules';
import { FieldSuggestions } from './field-suggestions.service';
import { choicesOf, widgetOf } from './field-widget';
import { OptionChipsComponent } from '#widgets/forms/option-chips.component';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { ReachFieldComponent } from './reach-field.component';
import { revenueAddress } from './revenue-address';

/** One configurable field, with the input that fits it. */
@Component({
  selector: 'contact-field',
  imports: [
    DateTimePickerComponent,
    FormField,
    InputAutocompleteComponent,
    InputDatePickerComponent,
    InputFieldComponent,
    InputTextareaComponent,
    OptionChipsComponent,
    ReachFieldComponent,
    SelectFieldComponent,
    SocialNetworkInputComponent,
    TranslatePipe,
  ],
  templateUrl: './contact-field.component.html',
  styles: `
    :host {
      display: block;
      min-inline-size: 0;
    }
    .document-consult {
      display: inline-block;
      margin: 6px 12px 0;
      font-size: 12px;
    }
  `,
  // Screens that need a missing number open the form right there.
  host: { '[attr.id]': 'widget() === "cpf" || widget() === "cnpj" ? widget() : null' },
})
export class ContactFieldComponent {
  readonly field = input.required<FieldTree<CustomField>>();
  readonly contact = input.required<ContactForm>();
  protected readonly suggestions = inject(FieldSuggestions);

  /**
   * Holds the whole field with its current value, so it changes with each edit and not only when
   * the configuration does.
   */
  protected readonly definition = computed(() => this.field()().value());
  /**
   * The host binding also reads this, so only tax number fields get an id on the page.
   */
  protected readonly widget = computed(() => widgetOf(this.definition()));
  protected readonly choices = computed(() => choicesOf(this.definition()));
  protected readonly isDesktop = computed(() => screenType() === ScreenType.desktop);

  /** The value, as each kind of input takes it. */
  protected readonly any = computed(() => this.field().value as FieldTree<unknown>);
  /**
   * This and the next two only narrow the type and convert nothing, so the chosen widget has to
   * fit the value that the field really holds.
   */
  protected readonly plain = computed(() => this.any() as FieldTree<FieldValue>);
  protected readonly text = computed(() => this.any() as FieldTree<string | null>);
  protected readonly list = computed(() => this.any() as FieldTree<string | string[] | null>);
  /**
   * Unlike its neighbours, this is the current list itself and not a form node, so inputs can't
   * write through it.
   */
  protected readonly networks = computed(() => this.any()().value() as readonly SocialNetworkEntry[] | null);

  protected openReceitaFederal(kind: 'cpf' | 'cnpj'): string {
    // Looks in the form's current state, so a birthday typed but not yet saved is used; without
    // such a field it is undefined.
    const birthday = findField(this.contact()().value().fields, 'birthday', 'group_personal')?.value as
      string | null | undefined;
    // A number that is still null is passed as an empty string.
    return revenueAddress(kind, this.text()().value() ?? '', birthday);
  }
}
