/*
 * Writes a short message about a calendar item to its contact and guests, in the agency's language
 * and the item's time zone. tellContacts finds the people, and tellContact words the text and
 * passes it on by the ways in notification_by. WhatsApp texts go straight into the contact's
 * history, while e-mails go to whatever function has been set on mailsContacts.
 */
import { spanOf } from '#calendar/item-days';
import { formatDate } from '#core/dates/date-format';
import { escapeHtml } from '#core/markup/escape-html';
import { contactRecords, emailsOf, phonesOf, type StoredContact } from '#local/contacts/contact-records';
import type { Services } from '#local/services';
import { agencyLanguage } from '#local/settings/parameters';
import { Told } from '#local/store/told';
import { tellHistory } from '#local/timeline/history';
import type { StoredItem } from './calendar-records.ts';
import { zoneOfItem } from './clocks.ts';
import { linkTo } from './told-to-histories.ts';

export interface CalendarMail {
  contact_id: number;
  to: string;
  subject: string;
  body: string;
  /** The uid of whose mail it is. */
  by: string;
}
/** Sends a contact an e-mail about an item. The area that keeps mails tells it. */
export const mailsContacts = new Told<(database: string, mail: CalendarMail) => void>();

/**
 * Each text is the start of a sentence that tellContact completes with "para" and the date, so it
 * carries no full stop.
 */
const PORTUGUESE: Record<StoredItem['kind'], string> = {
  visit: 'A sua visita está marcada',
  call: 'A nossa ligação está marcada',
  whatsapp: 'A nossa conversa por WhatsApp está marcada',
  task: 'O nosso compromisso está marcado',
};
const ENGLISH: Record<StoredItem['kind'], string> = {
  visit: 'Your visit is planned',
  call: 'Our call is planned',
  whatsapp: 'Our WhatsApp conversation is planned',
  task: 'Our appointment is planned',
};

/**
 * Tells the item's contact and guests of it, in the ways that the item names. No message leaves this machine; the
 * histories show what would have been sent.
 */
export function tellContacts(services: Services, database: string, item: StoredItem): void {
  // An item without a contact gives 0 here. Ids for which no record is found drop out in the next
  // step.
  const invited = [item.contact_id ?? 0, ...item.guests.map((guest) => guest.contact_id)];
  for (const contact of invited.flatMap((id) => contactRecords(services).get(database, id) ?? []))
    tellContact(services, database, item, contact);
}

function tellContact(services: Services, database: string, item: StoredItem, contact: StoredContact): void {
  const { kind, all_day, initial_date, notification_by, user } = item;
  const style = { language: agencyLanguage(services, database), timeZone: zoneOfItem(services, item) };
  const inEnglish = style.language.startsWith('en');
  // Whole-day items name only their first day, without a clock time. In the other pattern, the
  // quotes keep the letters of "at" or "às" from being read as date fields.
  const when = all_day
    ? formatDate(spanOf(item, style.timeZone).first, 'EEEE, dd/MM', style)
    : formatDate(initial_date, `EEEE, dd/MM, '${inEnglish ? 'at' : 'às'}' HH:mm`, style);
  // The name is escaped because the message becomes part of the HTML body of the e-mail.
  const name = escapeHtml(contact.firstname || contact.name);
  const message = inEnglish
    ? `Hello, ${name}! ${ENGLISH[kind]} for ${when}.`
    : `Olá, ${name}! ${PORTUGUESE[kind]} para ${when}.`;
  // Only the first number is used. A contact without one gets no WhatsApp entry, even if the item
  // asks for it.
  const [number] = phonesOf(contact);
  if (notification_by.includes('whatsapp') && number)
    tellHistory(services, database, {
      of: [[contact.type, contact.db_id]],
      type: 'whatsapp_message',
      details: { message, whatsapp_number: number.number, whatsapp_status: 'sent', simulated: true },
      links: linkTo(contact),
      by: user,
    });
  const [to] = emailsOf(contact);
  // If no area has set a function for mails, the optional call does nothing and the e-mail is
  // dropped without an error.
  if (notification_by.includes('email') && to)
    mailsContacts.ask(services)?.(database, {
      contact_id: contact.db_id,
      to,
      subject: item.title,
      body: `<p>${message}</p>`,
      by: user,
    });
}
