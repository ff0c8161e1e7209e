/*
 * Puts the contact fields for an organization into a form frame. Saving in the frame calls
 * `submitForm`, and the values that the fields then emit go to `saveContact`; both methods are
 * inherited. This class supplies the record, the title, the kind and whether the contact is new.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Contact } from '../contact';
import type { ContactKind } from '../contact-enums';
import { ContactFieldsComponent } from './fields/contact-fields.component';
import { ContactFormBase } from './contact-form-base';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';

@Component({
  selector: 'organization-form',
  imports: [ContactFieldsComponent, FormFrameComponent, TranslatePipe],
  template: `
    <form-frame
      savesAbove
      [focusesFirst]="false"
      [title]="title() | translate"
      [saving]="saving()"
      [faults]="contactFields.faults()"
      [failure]="contactFields.failure()"
      (save)="submitForm()"
    >
      <contact-fields
        #contactFields
        contactType="organization"
        [contact]="contact()"
        [formType]="form_type()"
        (afterGetFieldValues)="saveContact($event)"
      />
    </form-frame>
  `,
})
export class OrganizationFormComponent extends ContactFormBase {
  readonly organization = input.required<Contact>();
  /** The e-mail address of a new organization. */
  readonly email = input<string>();
  readonly form_type = input('add');

  /**
   * A non-empty `email` input wins over the record's own address. The spread makes a new object,
   * so the caller's organization isn't changed.
   */
  protected readonly contact = computed(() => ({
    ...this.organization(),
    email: this.email() || this.organization().email,
  }));
  /**
   * Either a translation key or the organization's name. A copy is titled "add" even though it has
   * a name.
   */
  protected readonly title = computed(() => (this.isNew() ? 'add' : this.organization().name || 'edit'));

  protected override kind(): ContactKind {
    return 'organization';
  }

  /**
   * Any value other than "edit" counts as new, including the default.
   */
  protected override isNew(): boolean {
    return this.form_type() !== 'edit';
  }
}
