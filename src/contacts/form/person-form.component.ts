/*
 * Puts the contact fields for a person or a lead into a form frame. Saving in the frame calls
 * `submitForm`, and the values that the fields then emit go to `saveContact`; both methods are
 * inherited. The fields treat a lead as a person, while `kind` keeps the two apart for the base
 * class.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Contact } from '../contact';
import { type ContactKind, ParentNameEnum } from '../contact-enums';
import { ContactFieldsComponent } from './fields/contact-fields.component';
import { ContactFormBase } from './contact-form-base';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';

/** For persons and leads. */
@Component({
  selector: 'person-form',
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
        contactType="person"
        [contact]="person()"
        [formType]="formType()"
        [parentName]="contactType() === 'lead' ? leads : parentName()"
        (afterGetFieldValues)="saveContact($event)"
      />
    </form-frame>
  `,
})
export class PersonFormComponent extends ContactFormBase {
  readonly person = input.required<Contact>();
  readonly contactType = input<'person' | 'lead'>('person');
  /**
   * The modal for new leads leaves this empty, so an empty value has to count as new.
   */
  readonly formType = input('');

  /**
   * Held in a member because the template can't reach the imported enum. It replaces any
   * `parentName` if the contact is a lead.
   */
  protected readonly leads = ParentNameEnum.leads;
  /**
   * New contacts get the key "add". Otherwise the trimmed full name is shown, or the key "edit" if
   * both parts are empty.
   */
  protected readonly title = computed(() => {
    const { firstname, lastname } = this.person();
    return this.isNew() ? 'add' : `${firstname} ${lastname}`.trim() || 'edit';
  });

  protected override kind(): ContactKind {
    return this.contactType();
  }

  protected override isNew(): boolean {
    return this.formType() !== 'edit';
  }
}
