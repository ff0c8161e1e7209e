/*
 * Edits a person, given whole or as a list row, in the person form. The form is rendered when the
 * complete record is available, and the caller may name a section to be scrolled into view.
 */
import { Component, inject, input } from '@angular/core';
import { Screen } from '#core/navigation/screen';
import type { Edited } from '../../names';
import type { Contact } from '../../contact';
import type { ParentName } from '../../contact-enums';
import { PersonFormComponent } from '../person-form.component';
import { showSection } from '../show-section';
import { wholeContact } from '../whole-contact';

@Component({
  selector: 'person-edit-modal',
  imports: [PersonFormComponent],
  template: `
    @if (record(); as person) {
      <person-form
        contactType="person"
        formType="edit"
        [person]="person"
        [parentName]="parentName()"
        [notifyClose]="notifyClose()"
      />
    }
  `,
})
export class PersonEditModalComponent {
  readonly person = input.required<Contact>();
  readonly parentName = input<ParentName>();
  readonly notifyClose = input(false);
  /** The id of the section to scroll to: "cpf", "banks-container" or "pix-container". */
  readonly formSection = input('');
  readonly screen = inject<Screen<Edited>>(Screen);
  /**
   * A person without `fields` is read first, and the signal is undefined until then. A failed read
   * closes the modal with null.
   */
  protected readonly record = wholeContact(this.person, 'person');

  /**
   * `showSection` needs the injection context of the constructor and reads the id later, through
   * the input.
   */
  constructor() {
    showSection(this.formSection);
  }
}
