import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { contactName } from '#contacts/contact';
import type { ContactKind } from '#contacts/contact-enums';
import { ContactsService } from '#contacts/contacts.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { keepAgency } from '#core/requests/keep-agency';
import { BareFields } from '../bare-fields.service';
import type { OutgoingEmail } from '../email';
import type { Recipient } from '../inputs/recipient';
import { MailService } from '../mail.service';
import { fieldsIn } from '../text-fields';
import { TextTemplateService } from '../text-template.service';
import type { AddressedText, MailDraft } from './mail-draft';

/** Sends what a user has written. */
@Injectable({ providedIn: 'root' })
export class MailSending {
  readonly #bareFields = inject(BareFields);
  readonly #contacts = inject(ContactsService);
  readonly #mails = inject(MailService);
  readonly #templates = inject(TextTemplateService);
  readonly #texts = inject(TranslateUtils);

  /**
   * Customers get an e-mail each, unless the user sends them one together. The draft always shows what is sent next, so
   * that it can be sent again after a failure. Returns undefined if the user wants to edit it.
   */
  async send(draft: MailDraft): Promise<{ message: string; db_key: string } | undefined> {
    const customers = draft.together() ? [] : draft.customers();
    const toSend = (to?: Recipient): OutgoingEmail => draft.toSend(this.#texts.getTranslation('no_subject'), to);
    const here = keepAgency();
    for (let i = 0, accepted = ''; ; i++) {
      const { subject: title, body: text } = toSend();
      const unfilled = fieldsIn(title, text).join();
      const leaving = {
        texts: [title, text],
        isMarkup: (index: number) => index > 0,
        link: draft.transformLink(),
        put: ([subject = '', body = '']: string[]) => draft.set({ subject, body }),
      };
      if (unfilled !== accepted && !(await this.#bareFields.mayLeave(leaving))) return undefined;
      accepted = unfilled;
      const [customer, next] = [customers[i], customers[i + 1]];
      // Before the e-mail leaves: after a failure here, the draft still shows it.
      const addressed = customer && next && (await here(() => this.#address(draft, customer, next)));
      const sent = await here(() => firstValueFrom(this.#mails.sendEmail(toSend(customer), draft.attachments())));
      if (!addressed) return sent;
      draft.turnTo(next!, customer, addressed);
    }
  }

  /**
   * Reads what the text for the next customer needs: the untouched template with their data, or the name to replace. Of a
   * typed address there are no data.
   */
  async #address(draft: MailDraft, { name, type, db_id }: Recipient, next: Recipient): Promise<AddressedText> {
    const [template, link] = [draft.untouchedTemplate(), draft.linkFor(next)];
    if (template && link) {
      const { db_id: id, group_name } = template;
      return { template: await firstValueFrom(this.#templates.getTextTemplateTransformed(id, link, group_name)) };
    }
    // Pages that open the form for their contact give no name.
    if (name || !db_id) return { name };
    const { contact } = await firstValueFrom(this.#contacts.getContactWs('', db_id, type as ContactKind));
    return { name: contactName(contact) };
  }
}
