import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { contactName } from '#contacts/contact';
import type { ContactKind } from '#contacts/contact-enums';
import { ContactsService } from '#contacts/contacts.service';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { wordsOf } from '#core/markup/words-of';
import { keepAgency } from '#core/requests/keep-agency';
import { BareFields } from '../bare-fields.service';
import type { OutgoingEmail } from '../email';
import type { Recipient } from '../inputs/recipient';
import { MailService } from '../mail.service';
import { fieldsIn } from '../text-fields';
import { TextTemplateService } from '../text-template.service';
import type { BareField } from '../text-template';
import type { AddressedText, MailDraft } from './mail-draft';

/** Sends what a user has written. */
@Injectable({ providedIn: 'root' })
export class MailSending {
  readonly #bareFields = inject(BareFields);
  readonly #contacts = inject(ContactsService);
  readonly #dialogs = inject(Dialogs);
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
      for (const field of fieldsIn(title, text)) draft.lateFields.add(field);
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
      const own = addressed && next && (await here(() => this.#valuesOnlyFor(draft, next, addressed)));
      const sent = await here(() => firstValueFrom(this.#mails.sendEmail(toSend(customer), draft.attachments())));
      if (!addressed) return sent;
      draft.turnTo(next!, customer, addressed);
      if (!(await this.#mayRead(next!, { ...customer, name: customer.name || addressed.name }, own!, toSend())))
        return undefined;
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
  /** Reads which values of the templates' fields the present customer doesn't share with the next one. */
  async #valuesOnlyFor(draft: MailDraft, next: Recipient, { template }: AddressedText): Promise<BareField[]> {
    const link = draft.transformLink();
    // A template that is filled in again has no former values.
    const kept = new Set(draft.templates.map(({ db_id }) => db_id).filter((id) => id !== template?.db_id));
    const read = [...kept].map((id) => firstValueFrom(this.#templates.getTextTemplate(id)));
    const texts = (await Promise.all(read)).flatMap(({ title, body }) => [title, body]);
    const fields = [...new Set([...fieldsIn(...texts), ...draft.lateFields])];
    if (!link || !fields.length) return [];
    const [values, others] = await Promise.all(
      [link, draft.linkFor(next) ?? draft.sharedLink(next)].map((one) =>
        firstValueFrom(this.#templates.getBareFields(fields, one)),
      ),
    );
    return values!.filter(({ value }, i) => value && value !== others![i]?.value);
  }

  /** Asks whether the next customer may read what the text still says of the one before. */
  async #mayRead(
    next: Recipient,
    before: Recipient,
    values: readonly BareField[],
    { subject, body }: OutgoingEmail,
  ): Promise<boolean> {
    const text = `${wordsOf(subject)} ${wordsOf(body)}`;
    const left = values.filter(({ value }) => names(text, value));
    if (!left.length) return true;
    const [from, to] = [before, next].map(({ name, email }) => name || email);
    const answer = await this.#dialogs.ask({
      title: 'mail_data_of_other',
      message: 'mail_data_of_other_text',
      params: { from, to },
      list: left.map(({ label, value }) => `${this.#texts.getTranslation(label)}: ${value}`),
      yes: 'back_to_text',
      no: 'send_anyway',
    });
    return answer === false;
  }
}

/** Whether the text contains the value as words of its own: "5", but not in "15". */
const names = (text: string, value: string): boolean =>
  text
    .split(value.trim().replace(/\s+/g, ' '))
    .some((after, i, parts) => i > 0 && !/[\p{L}\d]$/u.test(parts[i - 1]!) && !/^[\p{L}\d]/u.test(after));
