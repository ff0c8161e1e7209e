/*
 * Shows the organization form for a new record, which is either a copy of a given organization or
 * a fresh one with the given name. The form appears once that record is set.
 */
import { Component, inject, input, type OnInit, signal } from '@angular/core';
import { Screen } from '#core/navigation/screen';
import type { Contact } from '../../contact';
import type { ParentName } from '../../contact-enums';
import { NewContacts } from '../new-contacts.service';
import { OrganizationFormComponent } from '../organization-form.component';

@Component({
  selector: 'organization-add-modal',
  imports: [OrganizationFormComponent],
  template: `
    @if (record(); as organization) {
      <organization-form form_type="add" [organization]="organization" [email]="email()" [parentName]="parentName()" />
    }
  `,
})
export class OrganizationAddModalComponent implements OnInit {
  readonly parentName = input<ParentName>();
  /** The organization to copy. */
  readonly organization = input<Contact>();
  readonly name = input('');
  /**
   * Goes to the form rather than to `begin`, so a non-empty address also replaces that of a copy.
   */
  readonly email = input('');
  readonly screen = inject<Screen<Contact>>(Screen);
  readonly #contacts = inject(NewContacts);
  protected readonly record = signal<Contact | undefined>(undefined);

  /**
   * Runs here because the inputs have no bound values in the constructor yet. Copying is
   * asynchronous, since it may have to load the picture, and `name` is ignored then.
   */
  ngOnInit(): void {
    const organization = this.organization();
    if (organization) void this.#contacts.clone(organization).then((copy) => this.record.set(copy));
    else this.record.set(this.#contacts.begin('organization', { name: this.name() }));
  }
}
