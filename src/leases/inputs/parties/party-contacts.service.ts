import { inject, Injectable } from '@angular/core';
import { catchError, firstValueFrom, map, type Observable, of } from 'rxjs';
import type { Contact } from '#contacts/contact';
import { type ParentName, ParentNameEnum, type SearchContactOption } from '#contacts/contact-enums';
import { ContactsService } from '#contacts/contacts.service';
import { ContactEditor, openContactForm } from '#contacts/inputs/contact-editor.service';
import { MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { isValidDbId } from '#properties/property';
import type { LeaseParty } from '../../lease';
import { toParty } from './parties';

type Keys = Pick<LeaseParty, 'code' | 'db_id' | 'type'>;

/** Picks, reads and edits the contacts of a lease or contract. */
@Injectable({ providedIn: 'root' })
export class PartyContacts {
  readonly #contacts = inject(ContactsService);
  readonly #editor = inject(ContactEditor);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);

  /** Lets the user pick contacts. Returns only those that aren't in `present`. */
  async pick(
    present: readonly Keys[],
    searchContactOption: SearchContactOption = 'contact',
    convert = toParty,
  ): Promise<LeaseParty[]> {
    const found = await this.#navigation.openModal(
      'SearchModalComponent',
      { searchOption: 'contact', searchContactOption, multipleSelection: true },
      MEDIUM,
    );
    const known = new Set(present.map(({ db_id }) => String(db_id)));
    const added: LeaseParty[] = [];
    for (const party of [found ?? []].flat().map(convert)) {
      if (!isValidDbId(party.db_id)) this.#notices.error('contact_not_uploaded_yet');
      else if (known.has(party.db_id)) this.#notices.error('same_contact');
      else added.push(party);
      known.add(party.db_id);
    }
    return added;
  }

  /** Emits undefined if the contact can't be read. */
  read({ code, db_id, type }: Keys): Observable<Contact | undefined> {
    return this.#contacts.getContactWs(code, db_id, type).pipe(
      map(({ contact }) => contact),
      catchError(() => of(undefined)),
    );
  }

  /** Like `read`, but shows an error to the user. */
  open({ code, db_id, type }: Keys): Promise<Contact | undefined> {
    return this.#editor.read(code, db_id, type);
  }

  /**
   * Opens the contact's form at a section ("cpf", "cnpj", "pix-container", "banks-container"). Resolves with the saved
   * contact.
   */
  async complete(
    party: Keys,
    formSection: string,
    parentName: ParentName = ParentNameEnum.lease,
  ): Promise<Contact | undefined> {
    const contact = await this.open(party);
    const saved = contact && (await openContactForm(this.#navigation, contact, { formSection, parentName }));
    if (!saved || saved === 'close') return undefined;
    // Read again: new bank accounts get their ids from the server.
    return (await firstValueFrom(this.read(party))) ?? saved;
  }
}
