/*
 * Shows the person form for a new record: a copy of a given person, or a fresh one filled with the
 * names and e-mail address the caller knows. The form appears once that record is set.
 */
import { Component, inject, input, type OnInit, signal } from '@angular/core';
import { Screen } from '#core/navigation/screen';
import type { Contact } from '../../contact';
import type { ParentName } from '../../contact-enums';
import { NewContacts } from '../new-contacts.service';
import { PersonFormComponent } from '../person-form.component';
import { withNames } from '../quick-contact';

@Component({
  selector: 'person-add-modal',
  imports: [PersonFormComponent],
  template: `
    @if (record(); as person) {
      <person-form contactType="person" formType="add" [person]="person" [parentName]="parentName()" />
    }
  `,
})
export class PersonAddModalComponent implements OnInit {
  readonly parentName = input<ParentName>();
  /** The person to copy. */
  readonly person = input<Contact>();
  readonly firstname = input('');
  readonly lastname = input('');
  readonly fullname = input('');
  /**
   * Used for a fresh record only; a copy keeps the original's address and names.
   */
  readonly email = input('');
  readonly screen = inject<Screen<Contact>>(Screen);
  readonly #contacts = inject(NewContacts);
  protected readonly record = signal<Contact | undefined>(undefined);

  /**
   * The bound inputs are first available here. They are read once, so later changes don't touch
   * the record.
   */
  ngOnInit(): void {
    const person = this.person();
    if (person) void this.#contacts.clone(person).then((copy) => this.record.set(copy));
    else this.record.set(this.#begin());
  }

  /** Some callers only know the full name, as the user typed it. */
  #begin(): Contact {
    // If either part of the name is given, the full name isn't split. Otherwise "Zuleica de
    // Abranches" becomes "Zuleica" and "de Abranches", and an empty full name leaves both parts
    // empty.
    const [firstname, lastname, fullname] = [this.firstname(), this.lastname(), this.fullname()];
    const record = this.#contacts.begin('person', { firstname, lastname, fullname, email: this.email() });
    return firstname || lastname ? record : withNames(record, fullname.trim());
  }
}
