import { inject, Injectable } from '@angular/core';
import { concatMap, first, from, map, type Observable } from 'rxjs';
import type { RowsPage } from '#widgets/lists/paged-list';
import type { ContactSearchType, ContactSummary } from '../../contact';
import { ContactLinkTypeEnum, type ContactLinkType } from '../../contact-enums';
import type { FoundContacts } from '../../contacts-server.service';
import { ContactsService } from '../../contacts.service';
import { nextPageCursor, readPageCursor } from '#widgets/lists/page-cursor';
import { searchText, searchTypes } from './search-type';

export interface ContactQuestion {
  text: string;
  /** "Link" finds the agency's users as well. */
  linkType: ContactLinkType;
  contactType?: string;
  tags?: string | string[] | undefined;
  inactive?: boolean;
}

/** Finds contacts by name, code, phone, e-mail address, document or site. */
@Injectable({ providedIn: 'root' })
export class ContactSearch {
  readonly #contacts = inject(ContactsService);

  /** Tries each possible type of the search text until one finds a contact. */
  find(question: ContactQuestion, cursor: string): Observable<RowsPage<ContactSummary>> {
    const [, chosen, rest = ''] = /^(\w+):(.*)$/.exec(cursor) ?? [];
    const types = chosen ? [chosen as ContactSearchType] : searchTypes(question.text);
    return from(types).pipe(
      concatMap((type) => this.#page(question, type, rest)),
      first(({ rows }, index) => rows.length > 0 || index === types.length - 1),
    );
  }

  #page(question: ContactQuestion, type: ContactSearchType, cursor: string): Observable<RowsPage<ContactSummary>> {
    const at = readPageCursor(cursor);
    return this.#ask(question, type, searchText(question.text, type), at).pipe(
      map(({ contacts, cursor: next, count }) => {
        const following = nextPageCursor(at, next);
        return { rows: contacts, cursor: following && `${type}:${following}`, count };
      }),
    );
  }

  #ask(
    { linkType, contactType, tags, inactive }: ContactQuestion,
    type: ContactSearchType,
    text: string,
    at: object,
  ): Observable<FoundContacts> {
    return linkType === ContactLinkTypeEnum.Link
      ? this.#contacts.getRealtorsFromSearch(type, text, at, contactType)
      : this.#contacts.getContactsFromSearch(type, text, at, contactType, tags, inactive);
  }
}
