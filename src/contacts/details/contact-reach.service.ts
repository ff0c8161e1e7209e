import { inject, Injectable } from '@angular/core';
import { CalendarItemTypeEnum } from '#calendar/calendar-enums';
import { PhoneCallService } from '#core/calls/phone-call.service';
import { LARGE, SLIM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import type { PhoneEntry } from '#core/user/user-profile';
import type { Contact } from '../contact';
import type { MailRecipientType } from '../contact-enums';

/** The contact to whose history the activity is added. */
interface Reached {
  contactId: string;
  contactType: string;
}

/**
 * Calls, e-mails and other ways to reach a contact. Each opens the form that saves the activity in the contact's
 * history, and resolves with the saved activity.
 */
@Injectable({ providedIn: 'root' })
export class ContactReach {
  readonly #calls = inject(PhoneCallService);
  readonly #navigation = inject(Navigation);

  async call(
    { number, country_code }: PhoneEntry,
    { contactId, contactType, name }: Reached & { name: string },
  ): Promise<unknown> {
    await this.#calls.callTo(number, country_code);
    if (!contactId) return undefined;
    const params = {
      callEnded: true,
      id: contactId,
      initialDate: new Date().toISOString(),
      itemType: CalendarItemTypeEnum.call,
      name,
      type: contactType,
    };
    return this.#navigation.openModal('CalendarItemFormComponent', params, SLIM);
  }

  whatsapp(whatsappNumber: PhoneEntry, contact: Contact): Promise<unknown> {
    return this.#navigation.openModal(
      'WhatsAppSendComponent',
      { whatsappNumber, contact },
      { style: 'whatsapp-sharing-size' },
    );
  }

  email(
    [to = '', ...cc]: readonly string[],
    reached: Reached & { mailRecipientType: MailRecipientType },
  ): Promise<unknown> {
    const params = { to, cc, subject: '', ...reached, newContactEmails: ['cc'] };
    return this.#navigation.openModal('SendEmailComponent', params, LARGE);
  }
}
