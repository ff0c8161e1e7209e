/*
 * Shows the person form for a new lead, starting from a "person" record that holds the given
 * e-mail address. The form gets no `formType`, which it treats as a new contact.
 */
import { Component, computed, inject, input, untracked } from '@angular/core';
import { Screen } from '#core/navigation/screen';
import type { Contact } from '../../contact';
import type { ParentName } from '../../contact-enums';
import { NewContacts } from '../new-contacts.service';
import { PersonFormComponent } from '../person-form.component';

/** A lead is a person who isn't a customer yet. */
@Component({
  selector: 'lead-add-modal',
  imports: [PersonFormComponent],
  template: `<person-form contactType="lead" [person]="record()" [parentName]="parentName()" />`,
})
export class LeadAddModalComponent {
  readonly parentName = input<ParentName>();
  readonly email = input('');
  readonly screen = inject<Screen<Contact>>(Screen);
  readonly #contacts = inject(NewContacts);
  /**
   * Untracked, so a later change of `email` or of the current user doesn't replace the record.
   * `begin` sets an action for organizations only, hence the one added here.
   */
  protected readonly record = computed(() =>
    untracked((): Contact => ({ ...this.#contacts.begin('person', { email: this.email() }), action: 'POST' })),
  );
}
