import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { foldAccents } from '#core/texts/fold-accents';
import { getCurrentDatabase } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { UsersService } from '#core/user/users.service';
import { type ContactLinkType, ContactLinkTypeEnum } from '../contact-enums';
import { ContactSearch } from '../list/search/contact-search.service';
import type { FoundContact } from './found-contact.component';

/** Searches the agency's users, its contacts, or both. */
@Injectable({ providedIn: 'root' })
export class ContactFinder {
  readonly #contacts = inject(ContactSearch);
  readonly #users = inject(UsersService);
  readonly #me = inject(CurrentUserService);

  /** Also finds inactive contacts, so that nobody creates them again. */
  find(linkType: ContactLinkType, text: string, contactType?: string): Observable<readonly FoundContact[]> {
    if (linkType === ContactLinkTypeEnum.Manager) return this.users(text);
    return this.#contacts
      .find({ text, linkType, inactive: true, ...(contactType && { contactType }) }, '')
      .pipe(map(({ rows }) => rows));
  }

  /** Users who have left: filters find their records. */
  formerUsers(text: string): Observable<readonly FoundContact[]> {
    const wanted = foldAccents(text);
    const found = this.#users.getColleagues(getCurrentDatabase(this.#me.user()!.profile));
    return found.pipe(
      map((users) =>
        users
          .filter(({ active, fullname }) => active === false && foldAccents(fullname).includes(wanted))
          .map((user) => ({ ...user, type: 'user' as const })),
      ),
    );
  }

  users(text = ''): Observable<readonly FoundContact[]> {
    const active = this.#users.getAllUsers(text).pipe(map((users) => users.filter((user) => user.active !== false)));
    return active.pipe(map((users) => users.map((user) => ({ ...user, type: 'user' as const }))));
  }
}
