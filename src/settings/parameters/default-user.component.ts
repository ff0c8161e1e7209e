/*
 * Lets the user pick one manager through the contact search, and keeps the pick in the two-way
 * `user` model, so that the form around it owns the value. Removing the pick sets null.
 */
import { Component, input, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { contactName } from '#contacts/contact';
import { ContactLinkTypeEnum } from '#contacts/contact-enums';
import type { FoundContact } from '#contacts/inputs/found-contact.component';
import { LinksComponent } from '#contacts/inputs/links.component';
import type { NamedUser } from '#core/agency/agency-parameters';

/** The user who is responsible for new records of a kind. */
@Component({
  selector: 'default-user',
  imports: [LinksComponent, TranslatePipe],
  template: `
    <links
      [label]="label() | translate"
      [searchType]="users"
      [contactLink]="user()"
      (linkSelected)="choose($event)"
      (linkRemoved)="user.set(null)"
    />
  `,
  styles: ':host { display: block }',
})
export class DefaultUserComponent {
  /**
   * Null means that nobody is chosen. The lease and sales forms don't save without a `db_id`.
   */
  readonly user = model.required<NamedUser | null>();
  /** A translation key. */
  readonly label = input.required<string>();

  protected readonly users = ContactLinkTypeEnum.Manager;

  protected choose(found: FoundContact): void {
    // The id is stored as text, so 42 becomes "42".
    this.user.set({ db_id: String(found.db_id), fullname: contactName(found) });
  }
}
