import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import type { Contact } from '../contact';
import { type ContactKind, ParentNameEnum } from '../contact-enums';
import { ContactsService } from '../contacts.service';

export const CONTACT_FORM_STYLE = 'modal-tablet-full-screen modal-desktop-large-size';

const FORMS: Record<ContactKind, { name: string; parameter: string }> = {
  person: { name: 'PersonEditModalComponent', parameter: 'person' },
  organization: { name: 'OrganizationEditModalComponent', parameter: 'organization' },
  lead: { name: 'LeadEditModalComponent', parameter: 'person' },
};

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
  edit(contact: Contact, formSection = ''): Promise<Contact | 'close' | undefined> {
    const { name, parameter } = FORMS[contact.type];
    const params = { [parameter]: contact, formSection, parentName: ParentNameEnum.lease, notifyClose: true };
    return this.#navigation.openModal(name, params, { style: CONTACT_FORM_STYLE, closeOnOutside: false });
  }
}
