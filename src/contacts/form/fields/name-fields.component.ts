/*
 * Edits the contact's name, with one input for an organization and two for anyone else. The choice
 * follows the type in the form, so changing the type swaps the inputs at once. They are bound to
 * the form's own fields, and each branch marks its first input for the initial focus.
 */
import { Component, input } from '@angular/core';
import { FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import type { ContactForm } from '../contact-rules';

/** First and last name of a person, or the name of an organization. */
@Component({
  selector: 'name-fields',
  imports: [FormField, InputFieldComponent, TranslatePipe],
  template: `
    @if (contact().type().value() === 'organization') {
      <input-field cdkFocusInitial [label]="'organization_name' | translate" [formField]="contact().name" />
    } @else {
      <input-field cdkFocusInitial [label]="'firstname' | translate" [formField]="contact().firstname" />
      <input-field [label]="'lastname' | translate" [formField]="contact().lastname" />
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(200px, 100%), 1fr));
      gap: 12px;
    }
  `,
})
export class NameFieldsComponent {
  readonly contact = input.required<ContactForm>();
}
