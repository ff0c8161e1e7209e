import { spanOf } from '#calendar/item-days';
import { formatDate } from '#core/dates/date-format';
import { escapeHtml } from '#core/markup/escape-html';
import { tellsByWhatsApp } from '#integrations/integration';
import { contactRecords, emailsOf, phonesOf, type StoredContact } from '#local/contacts/contact-records';
import { integrationOf } from '#local/integrations/entries';
import type { Services } from '#local/services';
import { agencyLanguage } from '#local/settings/parameters';
import { Hook } from '#local/store/hook';
import { linkTo, tellHistory } from '#local/timeline/history';
import { hasSeveralHomes } from './appointment-place.ts';
import type { StoredItem, Told } from './calendar-records.ts';
import { zoneOfItem, zoneOfPlace } from './clocks.ts';

export interface CalendarMail {
  contact_id: number;
  to: string;
  subject: string;
  body: string;
}
/** Sends a contact an e-mail about an item, and returns whether it was delivered. Set by the mail area. */
export const mailsContacts = new Hook<(database: string, mail: CalendarMail) => boolean>();

/** A change that somebody who takes part in an appointment has to know. */
export interface Letter {
  /** "left": the appointment takes place without them. */
  news: 'planned' | 'moved' | 'called_off' | 'left';
  item: StoredItem;
  /** What they knew before. */
  was?: Told | undefined;
  /** The same is true of later items of the series. */
  further?: boolean;
}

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

/** What a message adds if it is true of later items too, for a planned item and for a changed one. */
const FURTHER = {
  pt: ['Depois há mais datas.', 'O mesmo vale para as datas seguintes.'],
  en: ['More dates follow.', 'The same applies to the dates after it.'],
} as const;

/** `now` and `was` are the present time and the one that the contact knows. */
interface Times {
  now: string;
  was: string;
}
type Words = [subject: string, text: string];

function inPortuguese({ item: { kind }, news }: Letter, { now, was }: Times): Words {
  const [name, o] = PORTUGUESE[kind];
  const title = name[0]!.toUpperCase() + name.slice(1);
  const your = o === 'a' ? 'A sua' : 'O seu';
  if (news === 'planned') return [`${title} marcad${o}: ${now}`, `${your} ${name} está marcad${o} para ${now}.`];
  if (news === 'left')
    return [`Convite cancelado: ${name}, ${was}`, `O seu convite para ${o} ${name} de ${was} foi cancelado.`];
  if (news === 'called_off') {
    const moved = now === was ? '' : `, que tinha mudado para ${now},`;
    return [`${title} cancelad${o}: ${was}`, `${your} ${name} de ${was}${moved} foi cancelad${o}.`];
  }
  return now === was
    ? [`Novo local: ${name}, ${now}`, `O local d${o} ${your.slice(2)} ${name} de ${now} mudou.`]
    : [`${title} remarcad${o}: ${now}`, `${your} ${name} de ${was} mudou para ${now}.`];
}

function inEnglish({ item: { kind }, news }: Letter, { now, was }: Times): Words {
  const name = ENGLISH[kind];
  if (news === 'planned') return [`Your ${name}, ${now}`, `Your ${name} is planned for ${now}.`];
  if (news === 'left')
    return [`Canceled invitation: ${name}, ${was}`, `Your invitation to the ${name} on ${was} has been canceled.`];
  if (news === 'called_off') {
    const moved = now === was ? '' : `, which had moved to ${now},`;
    return [`Canceled: ${name}, ${was}`, `Your ${name} on ${was}${moved} has been canceled.`];
  }
  return now === was
    ? [`New place: ${name}, ${now}`, `The place of your ${name} on ${now} has changed.`]
    : [`Your ${name} has moved: ${now}`, `Your ${name} on ${was} has moved to ${now}.`];
}

/** Those of the channels by which the contact can be reached. */
export const channelsTo = (contact: StoredContact, channels: readonly string[]): string[] =>
  channels.filter((channel) => (channel === 'email' ? emailsOf(contact)[0] : phonesOf(contact)[0]?.number));

/**
 * Sends a contact a message about an appointment. It leaves out the title, which is written for colleagues. Nothing is
 * sent from this machine: the messages only appear in the histories. Returns false if the e-mail wasn't delivered.
 */
export function writeToContact(
  services: Services,
  database: string,
  id: number,
  { by, place }: Pick<Told, 'by' | 'place'>,
  letter: Letter,
): boolean {
  const contact = contactRecords(services).get(database, id);
  if (!contact) return true;
  const { item, news, was = nowOf(item), further } = letter;
  const style = { language: agencyLanguage(services, database), timeZone: zoneOfPlace(services, database, item) };
  const english = style.language.startsWith('en');
  const day = english ? 'EEEE, MMMM d' : 'EEEE, dd/MM';
  const write = ({ start, end, all_day }: Pick<Told, 'start' | 'end' | 'all_day'>): string =>
    all_day
      ? formatDate(
          spanOf({ ...item, all_day, initial_date: start, final_date: end }, zoneOfItem(services, item)).first,
          day,
          style,
        )
      : formatDate(start, `${day}, '${english ? 'at' : 'às'}' HH:mm`, style);
  const [subject, text] = (english ? inEnglish : inPortuguese)(letter, { now: write(nowOf(item)), was: write(was) });
  const places = english ? ['Place', 'Places'] : ['Local', 'Locais'];
  const where =
    place && (news === 'planned' || news === 'moved') ? ` ${places[hasSeveralHomes(place) ? 1 : 0]}: ${place}.` : '';
  const name = contact.firstname || contact.name;
  const more = further ? ` ${FURTHER[english ? 'en' : 'pt'][news === 'planned' ? 0 : 1]}` : '';
  const message = escapeHtml(`${english ? 'Hello' : 'Olá'}, ${name}! ${text}${where}${more}`);
  const [number] = phonesOf(contact);
  if (by.includes('whatsapp') && number && tellsByWhatsApp(integrationOf(services, database, 'whatsapp'), item.user))
    tellHistory(services, database, {
      of: [[contact.type, contact.db_id]],
      type: 'whatsapp_message',
      details: { message, whatsapp_number: number.number, whatsapp_status: 'sent', simulated: true },
      links: linkTo(contact),
      by: item.user,
    });
  const [to] = emailsOf(contact);
  if (!by.includes('email') || !to) return true;
  return mailsContacts.get(services)?.(database, { contact_id: id, to, subject, body: `<p>${message}</p>` }) ?? true;
}

const nowOf = ({
  initial_date: start,
  final_date: end,
  all_day,
}: StoredItem): Pick<Told, 'start' | 'end' | 'all_day'> => ({
  start,
  end,
  all_day,
});
