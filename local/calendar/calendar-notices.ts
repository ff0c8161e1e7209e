import { spanOf } from '#calendar/item-days';
import { formatDate } from '#core/dates/date-format';
import { escapeHtml } from '#core/markup/escape-html';
import { contactRecords, emailsOf, phonesOf, type StoredContact } from '#local/contacts/contact-records';
import { propertyRecords } from '#local/properties/property-records';
import type { Services } from '#local/services';
import { agencyLanguage } from '#local/settings/parameters';
import { Hook } from '#local/store/hook';
import { tellHistory } from '#local/timeline/history';
import type { StoredItem } from './calendar-records.ts';
import { zoneOfItem, zoneOfPlace } from './clocks.ts';
import { linkTo } from './calendar-histories.ts';

export interface CalendarMail {
  contact_id: number;
  to: string;
  subject: string;
  body: string;
  /** The uid of the sender. */
  by: string;
}
/** Sends a contact an e-mail about an item. Set by the mail area. */
export const mailsContacts = new Hook<(database: string, mail: CalendarMail) => void>();

type News = 'planned' | 'called_off';

/** The item's name in a message to a contact, with the ending that its participle needs. */
const PORTUGUESE: Record<StoredItem['kind'], [name: string, ending: 'o' | 'a']> = {
  visit: ['visita', 'a'],
  call: ['ligação', 'a'],
  whatsapp: ['conversa por WhatsApp', 'a'],
  task: ['compromisso', 'o'],
};
const ENGLISH: Record<StoredItem['kind'], string> = {
  visit: 'visit',
  call: 'call',
  whatsapp: 'WhatsApp conversation',
  task: 'appointment',
};

/** Subject and text of a message to a contact. They leave out the item's title, which is written for colleagues. */
function wordsFor(
  kind: StoredItem['kind'],
  when: string,
  news: News,
  inEnglish: boolean,
): [subject: string, text: string] {
  if (inEnglish) {
    const name = ENGLISH[kind];
    const what = news === 'planned' ? `is planned for ${when}` : `on ${when} has been canceled`;
    return [`${news === 'planned' ? 'Your' : 'Canceled:'} ${name}, ${when}`, `Your ${name} ${what}.`];
  }
  const [name, ending] = PORTUGUESE[kind];
  const subject = `${name[0]!.toUpperCase()}${name.slice(1)} ${news === 'planned' ? 'marcad' : 'cancelad'}${ending}: ${when}`;
  const what = news === 'planned' ? `está marcad${ending} para ${when}` : `de ${when} foi cancelad${ending}`;
  return [subject, `${ending === 'a' ? 'A sua' : 'O seu'} ${name} ${what}.`];
}

/**
 * Notifies the item's contact and guests through the item's channels. Nothing is sent from this machine: the messages
 * only appear in the histories.
 */
export function notifyContacts(services: Services, database: string, item: StoredItem, news: News = 'planned'): void {
  const invited = [item.contact_id ?? 0, ...item.guests.map((guest) => guest.contact_id)];
  for (const contact of invited.flatMap((id) => contactRecords(services).get(database, id) ?? []))
    tellContact(services, database, item, contact, news);
}

function placeOf(services: Services, database: string, { location, properties: [first] }: StoredItem): string {
  const home = first && propertyRecords(services).get(database, first.id);
  return location?.address ?? [home?.address, home?.neighborhood].filter(Boolean).join(', ');
}

function tellContact(services: Services, database: string, item: StoredItem, contact: StoredContact, news: News): void {
  const { kind, all_day, initial_date, notification_by, user } = item;
  const style = { language: agencyLanguage(services, database), timeZone: zoneOfPlace(services, database, item) };
  const inEnglish = style.language.startsWith('en');
  const when = all_day
    ? formatDate(spanOf(item, zoneOfItem(services, item)).first, 'EEEE, dd/MM', style)
    : formatDate(initial_date, `EEEE, dd/MM, '${inEnglish ? 'at' : 'às'}' HH:mm`, style);
  const name = escapeHtml(contact.firstname || contact.name);
  const [subject, text] = wordsFor(kind, when, news, inEnglish);
  const place = news === 'planned' && kind !== 'call' && kind !== 'whatsapp' && placeOf(services, database, item);
  const where = place ? ` ${inEnglish ? 'Place' : 'Local'}: ${escapeHtml(place)}.` : '';
  const message = `${inEnglish ? 'Hello' : 'Olá'}, ${name}! ${text}${where}`;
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
  if (notification_by.includes('email') && to)
    mailsContacts.get(services)?.(database, {
      contact_id: contact.db_id,
      to,
      subject,
      body: `<p>${message}</p>`,
      by: user,
    });
}
