/*
 * Edits a lead in the person form, which is rendered only when the complete record is there.
 */
import { Component, inject, input } from '@angular/core';
import { Screen } from '#core/navigation/screen';
import type { Edited } from '../../names';
import type { Contact } from '../../contact';
import { PersonFormComponent } from '../person-form.component';
import { wholeContact } from '../whole-contact';

@Component({
  selector: 'lead-edit-modal',
  imports: [PersonFormComponent],
  template: `
    @if (record(); as person) {
      <person-form contactType="lead" formType="edit" [person]="person" [notifyClose]="notifyClose()" />
    }
  `,
})
export class LeadEditModalComponent {
  readonly person = input.required<Contact>();
  readonly notifyClose = input(false);
  readonly screen = inject<Screen<Edited>>(Screen);
  /**
   * A lead that has `fields` is used at once. Otherwise it is read by its keys, and a failed read
   * closes this modal with null.
   */
  protected readonly record = wholeContact(this.person, 'lead');
}
