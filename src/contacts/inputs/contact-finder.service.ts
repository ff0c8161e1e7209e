/*
 * Finds contacts or users for a text and returns them as one row type. The link type picks the
 * source: the manager type asks the users service, other types ask the contact search.
 */
import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { UsersService } from '#core/user/users.service';
import { type ContactLinkType, ContactLinkTypeEnum } from '../contact-enums';
import { ContactSearch } from '../list/search/contact-search.service';
import type { FoundContact } from './found-contact.component';

/** Searches the agency's users, its contacts, or both. */
@Injectable({ providedIn: 'root' })
export class ContactFinder {
  readonly #contacts = inject(ContactSearch);
  readonly #users = inject(UsersService);

  find(linkType: ContactLinkType, text: string, contactType?: string): Observable<readonly FoundContact[]> {
    if (linkType === ContactLinkTypeEnum.Manager) return this.users(text);
    // The spread leaves `contactType` out of the query when it is undefined or empty.
    return this.#contacts.find({ text, linkType, ...(contactType && { contactType }) }).pipe(map(({ rows }) => rows));
  }

  /**
   * Marks each row as `user`, so that consumers can tell users from contacts.
   */
  users(text = ''): Observable<readonly FoundContact[]> {
    return this.#users
      .getAllUsers(text)
      .pipe(map((users) => users.map((user) => ({ ...user, type: 'user' as const }))));
  }
}
