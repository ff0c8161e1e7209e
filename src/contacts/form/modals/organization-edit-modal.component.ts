/*
 * Edits an organization, given whole or as a list row, in the organization form. The form is
 * rendered when the complete record is available, and the caller may name a section to be scrolled
 * into view.
 */
import { Component, inject, input } from '@angular/core';
import { Screen } from '#core/navigation/screen';
import type { Edited } from '../../names';
import type { Contact } from '../../contact';
import type { ParentName } from '../../contact-enums';
import { OrganizationFormComponent } from '../organization-form.component';
import { showSection } from '../show-section';
import { wholeContact } from '../whole-contact';

@Component({
  selector: 'organization-edit-modal',
  imports: [OrganizationFormComponent],
  template: `
    @if (record(); as organization) {
      <organization-form
        form_type="edit"
        [organization]="organization"
        [parentName]="parentName()"
        [notifyClose]="notifyClose()"
      />
    }
  `,
})
export class OrganizationEditModalComponent {
  readonly organization = input.required<Contact>();
  readonly parentName = input<ParentName>();
  readonly notifyClose = input(false);
  /** The id of the section to scroll to: "cnpj", "banks-container" or "pix-container". */
  readonly formSection = input('');
  readonly screen = inject<Screen<Edited>>(Screen);
  /**
   * Stays undefined while the organization is being read; if that fails, the modal closes with
   * null.
   */
  protected readonly record = wholeContact(this.organization, 'organization');

  constructor() {
    // Takes the input itself, as its bound value isn't set yet in the constructor. The call must
    // stay here because `showSection` injects the host element. An empty id scrolls nowhere.
    showSection(this.formSection);
  }
}
