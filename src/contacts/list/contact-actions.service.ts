/*
 * Builds the call and email actions of a contact, which rows offer on swipe and
 * `ContactListComponent` offers in its menu. Building one has no effect yet; the call or the email
 * form starts only when its `run` is called.
 */
import { inject, Injectable } from '@angular/core';
import { PhoneCallService } from '#core/calls/phone-call.service';
import { LARGE } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import type { ContactSummary } from '../contact';
import { MailRecipientTypeEnum } from '../contact-enums';
import type { SwipeAction } from '#widgets/lists/rows/swipe-row.component';

/** Actions for a contact in a list. */
@Injectable({ providedIn: 'root' })
export class ContactActions {
  readonly #calls = inject(PhoneCallService);
  readonly #navigation = inject(Navigation);

  call({ phone }: ContactSummary): SwipeAction | undefined {
    if (!phone?.number) return undefined;
    return { icon: 'call', name: 'call', run: () => void this.#calls.callTo(phone.number, phone.country_code) };
  }

  /**
   * The first address becomes the recipient and the rest get copies: a, b and c give `to` a and
   * `cc` b, c. Without addresses the action still exists and opens the form with an empty
   * recipient.
   */
  email({ emails = [], db_id, type }: ContactSummary): SwipeAction {
    const [to = '', ...cc] = emails;
    const mailRecipientType = type === 'lead' ? MailRecipientTypeEnum.Lead : MailRecipientTypeEnum.Contact;
    const params = { to, cc, contactId: db_id, contactType: type, mailRecipientType, newContactEmails: ['cc'] };
    return {
      icon: 'email',
      name: 'email',
      run: () => void this.#navigation.openModal('SendEmailComponent', params, LARGE),
    };
  }
}
