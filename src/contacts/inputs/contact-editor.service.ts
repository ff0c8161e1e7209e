import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { LARGE_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import type { Contact } from '../contact';
import { type ContactKind, ParentNameEnum } from '../contact-enums';
import { ContactsService } from '../contacts.service';
import type { EditOptions } from '../names';

/** Opens the form of an existing contact in a modal, to keep the screen below as it is. */
@Injectable({ providedIn: 'root' })
export class ContactEditor {
  readonly #contacts = inject(ContactsService);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);

  /** Resolves with undefined and shows an error if the contact can't be read. */
  async read(code: string, dbId: string, kind: ContactKind, database?: string): Promise<Contact | undefined> {
    const reading = firstValueFrom(this.#contacts.getContactWs(code, dbId, kind, database));
    try {
      return (await this.#dialogs.during(reading)).contact;
    } catch {
      this.#notices.error('contact_get_error');
      return undefined;
    }
  }

  /** Resolves with the saved contact, or with "close" if the user leaves without saving. */
  edit(contact: Contact, formSection = ''): Promise<Contact | 'close' | null | undefined> {
    return openContactForm(this.#navigation, contact, {
      formSection,
      parentName: ParentNameEnum.lease,
      notifyClose: true,
    });
  }
}

export function openContactForm(
  navigation: Navigation,
  contact: Contact,
  options: EditOptions = {},
): Promise<Contact | 'close' | null | undefined> {
  if (contact.type === 'organization')
    return navigation.openModal('OrganizationEditModalComponent', { organization: contact, ...options }, LARGE_FORM);
  if (contact.type === 'lead')
    return navigation.openModal(
      'LeadEditModalComponent',
      { person: contact, notifyClose: options.notifyClose },
      LARGE_FORM,
    );
  return navigation.openModal('PersonEditModalComponent', { person: contact, ...options }, LARGE_FORM);
}
