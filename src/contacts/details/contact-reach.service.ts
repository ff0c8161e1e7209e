import { inject, Injectable } from '@angular/core';
import { CalendarItemTypeEnum } from '#calendar/calendar-enums';
import { PhoneCallService } from '#core/calls/phone-call.service';
import { Navigation } from '#core/navigation/navigation.service';
import type { PhoneEntry } from '#core/user/user-profile';
import { Device } from '#platform/device/device';
import type { Contact } from '../contact';
import type { MailRecipientType } from '../contact-enums';

/** Whom an activity belongs to. */
interface Reached {
  contactId: string;
  contactType: string;
}

const CALL_FORM = 'CalendarItemFormComponent';
const WHATSAPP_FORM = 'WhatsAppSendComponent';
const MAIL_FORM = 'SendEmailComponent';

/**
 * The ways to a contact. Where Kavori has a form of its own for one, it keeps the activity in the
 * contact's history; else the device's app takes over. Each resolves with what the form has kept.
 */
@Injectable({ providedIn: 'root' })
export class ContactReach {
  readonly #calls = inject(PhoneCallService);
  readonly #device = inject(Device);
  readonly #navigation = inject(Navigation);

  async call(
    { number, country_code }: PhoneEntry,
    { contactId, contactType, name = '' }: Reached & { name?: string },
  ): Promise<unknown> {
    await this.#calls.callTo(number, country_code);
    if (!contactId || !this.#navigation.has(CALL_FORM)) return undefined;
    const params = {
      callEnded: true,
      id: contactId,
      initialDate: new Date().toISOString(),
      itemType: CalendarItemTypeEnum.call,
      name,
      type: contactType,
    };
    return this.#navigation.openModal(CALL_FORM, params, { style: 'modal-tablet-full-screen modal-desktop-slim-size' });
  }

  async whatsapp(phone: PhoneEntry, contact: Contact): Promise<unknown> {
    if (this.#navigation.has(WHATSAPP_FORM))
      return this.#navigation.openModal(
        WHATSAPP_FORM,
        { whatsappNumber: phone, contact },
        { style: 'whatsapp-sharing-size' },
      );
    this.#device.openInSystem(`https://wa.me/${(phone.country_code + phone.number).replace(/\D/g, '')}`);
    return undefined;
  }

  async email(
    [to = '', ...cc]: readonly string[],
    reached: Reached & { mailRecipientType: MailRecipientType },
  ): Promise<void> {
    if (this.#navigation.has(MAIL_FORM)) {
      const params = { to, cc, subject: '', ...reached, newContactEmails: ['cc'] };
      await this.#navigation.openModal(MAIL_FORM, params, {
        style: 'modal-tablet-full-screen modal-desktop-large-size',
      });
    } else {
      this.#device.openInSystem(`mailto:${inAddress(to)}${cc.length ? `?cc=${cc.map(inAddress).join(',')}` : ''}`);
    }
  }

  /** Without an address only a form that asks for one is of use. */
  canEmail(addresses: readonly string[]): boolean {
    return addresses.length > 0 || this.#navigation.has(MAIL_FORM);
  }
}

function inAddress(email: string): string {
  return encodeURIComponent(email).replace('%40', '@');
}
