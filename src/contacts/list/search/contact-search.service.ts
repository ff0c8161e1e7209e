/*
 * Turns a typed text into a contact request and the answer into a page of rows. The text alone
 * decides the search type, the type decides how the text is normalized, and the link type decides
 * which of two requests is sent. Page cursors are unpacked on the way in and packed again on the
 * way out.
 */
import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import type { RowsPage } from '#widgets/lists/paged-list';
import type { ContactSummary } from '../../contact';
import { ContactLinkTypeEnum, type ContactLinkType } from '../../contact-enums';
import { ContactsService } from '../../contacts.service';
import { nextPageCursor, readPageCursor } from '#widgets/lists/page-cursor';
import { getSearchType, searchText } from './search-type';

export interface ContactQuestion {
  text: string;
  /** "Link" finds the agency's users as well. */
  linkType: ContactLinkType;
  contactType?: string;
  /**
   * Like `inactive`, it has no effect on a "Link" search, whose request doesn't take it.
   */
  tags?: string | string[] | undefined;
  inactive?: boolean;
}

/** Finds contacts by name, code, phone, e-mail address, document or site. */
@Injectable({ providedIn: 'root' })
export class ContactSearch {
  readonly #contacts = inject(ContactsService);

  /** Without a cursor only the first results are read. */
  find(
    { text, linkType, contactType, tags, inactive }: ContactQuestion,
    cursor?: string,
  ): Observable<RowsPage<ContactSummary>> {
    const type = getSearchType(text);
    // The type has to be known first: "(11) 98422-1706" becomes "11984221706" as a phone, but
    // would stay as typed as a name.
    const [wanted, at] = [searchText(text, type), cursor === undefined ? undefined : readPageCursor(cursor)];
    const found =
      linkType === ContactLinkTypeEnum.Link
        ? this.#contacts.getRealtorsFromSearch(type, wanted, at, contactType)
        : this.#contacts.getContactsFromSearch(type, wanted, at, contactType, tags, inactive);
    // Without a cursor in the question, the answer's next cursor is dropped and the page gets an
    // empty one.
    return found.pipe(
      map(({ contacts, cursor: next, count }) => ({
        rows: contacts,
        cursor: at ? nextPageCursor(at, next) : '',
        count,
      })),
    );
  }
}
