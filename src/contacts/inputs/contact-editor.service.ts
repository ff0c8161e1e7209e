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

/** Opens the form of a known contact above whatever is open, so that nothing typed there is lost. */
@Injectable({ providedIn: 'root' })
export class ContactEditor {
  readonly #contacts = inject(ContactsService);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);

  /** The whole contact; nothing where it can't be read, which the person is told. */
  async read(code: string, dbId: string, kind: ContactKind, database?: string): Promise<Contact | undefined> {
    const reading = firstValueFrom(this.#contacts.getContactWs(code, dbId, kind, database));
    try {
      return (await this.#dialogs.during(reading)).contact;
    } catch {
      this.#notices.error('contact_get_error');
      return undefined;
    }
  }

  /** Resolves with the saved contact, with "close" when it was left without saving. */
  edit(contact: Contact, formSection = ''): Promise<Contact | 'close' | null | undefined> {
    return openContactForm(this.#navigation, contact, {
      formSection,
      parentName: ParentNameEnum.lease,
      notifyClose: true,
    });
  }
}

/** Opens the form that edits this kind of contact. */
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
