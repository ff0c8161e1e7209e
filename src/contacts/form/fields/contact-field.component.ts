/*
 * Shows one configurable field of a contact with the input that suits its definition. The kind of
 * input is derived from the field's current value by a signal, and further signals offer the same
 * tree node under the type that each input expects. Most edits stay within this field, but
 * choosing a city can also fill in the state, which is why the whole contact is an input too. For
 * CPF and CNPJ, the field's own text and the contact's birthday go into an address for a lookup.
 */
import { Component, computed, inject, input } from '@angular/core';
import { type FieldTree, FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { type CustomField, type FieldGroups, findField, withFieldValue } from '#core/fields/custom-field';
import type { SocialNetworkEntry } from '#core/utils/contact-entries';
import { InputAutocompleteComponent } from '#widgets/fields/suggestions/input-autocomplete.component';
import type { AutocompleteOption } from '#widgets/fields/suggestions/option-finder';
import { type FieldValue, InputFieldComponent } from '#widgets/fields/input-field.component';
import { SocialNetworkInputComponent } from '../../inputs/social-network-input.component';
import type { ContactForm } from '../contact-rules';
import { FieldSuggestions } from './field-suggestions.service';
import { widgetOf } from './field-widget';
import { CustomFieldComponent } from '#widgets/forms/custom-field.component';
import { ReachFieldComponent } from './reach-field.component';
import { revenueAddress } from './revenue-address';

/** A configurable field with the right input. */
@Component({
  selector: 'contact-field',
  imports: [
    CustomFieldComponent,
    FormField,
    InputAutocompleteComponent,
    InputFieldComponent,
    ReachFieldComponent,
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
  // Other screens open the form at this id when the number is missing.
  host: { '[attr.id]': 'widget() === "cpf" || widget() === "cnpj" ? widget() : null' },
})
export class ContactFieldComponent {
  readonly field = input.required<FieldTree<CustomField>>();
  readonly contact = input.required<ContactForm>();
  protected readonly suggestions = inject(FieldSuggestions);

  protected readonly definition = computed(() => this.field()().value());
  protected readonly widget = computed(() => widgetOf(this.definition()));

  /** The same value, typed for each kind of input. */
  protected readonly any = computed(() => this.field().value as FieldTree<unknown>);
  /**
   * This and the next signal change only the type; at run time they return the same node, and
   * nothing is converted. The template must therefore choose the one that fits the widget.
   */
  protected readonly plain = computed(() => this.any() as FieldTree<FieldValue>);
  protected readonly text = computed(() => this.any() as FieldTree<string | null>);
  /**
   * Gives the value itself, not a node, so edits can't be made through it.
   */
  protected readonly networks = computed(() => this.any()().value() as readonly SocialNetworkEntry[] | null);

  protected takeState(city: AutocompleteOption): void {
    const state = this.suggestions.stateOf(city);
    const fields = this.contact().fields as FieldTree<FieldGroups>;
    // A city without a known state leaves the present state untouched. Otherwise the update starts
    // from the contact's groups, because the state is a field outside this component.
    if (state) fields().value.update((groups) => withFieldValue(groups, 'state', state));
  }

  protected openReceitaFederal(kind: 'cpf' | 'cnpj'): string {
    const birthday = findField(this.contact()().value().fields, 'birthday', 'group_personal')?.value as
      string | null | undefined;
    // A missing number becomes an empty text, while a missing birthday is passed on as null or
    // undefined.
    return revenueAddress(kind, this.text()().value() ?? '', birthday);
  }
}
