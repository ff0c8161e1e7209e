/*
 * Fills an agency's demo mailboxes: accounts first, then messages, then the unread counts. The
 * story decides which talks are written. TalkWriter resolves the keys of a talk to people and
 * records, turns its lines into a thread, and stores a copy for each side that is a user. Every
 * copy passes through one method, which also notes whose mailbox was touched, so the counting has
 * to come last.
 */
import { contactRecords, emailsOf, type StoredContact } from '#local/contacts/contact-records';
import { plainPdf } from '#local/files/plain-pdf';
import { dealRecords } from '#local/deals/deal-records';
import type { DemoAgency } from '#local/demo/agencies';
import { type DemoBook, randomNumbers } from '#local/demo/book';
import { demoPeople } from '#local/demo/people';
import { livingRoom } from '#local/properties/demo/drawings/inside';
import type { Services } from '#local/services';
import type { EmailAttachment } from '#mail/email';
import { MailStatus } from '#mail/mail-config';
import { customerTalks, exchanges, type Line, type Talk, talks } from './demo-letters.ts';
import { keepMailConfig } from '../accounts/mail-accounts.ts';
import { logMail, tellMail } from '../mail-history.ts';
import { countUnseen, emailRecords } from '../mail-records.ts';
import { newMail } from '../mail-sending.ts';
import { momentOf } from '../office-hours.ts';

const DAY = 86_400_000;
/**
 * Error texts by status. A status that isn't listed, such as 'sent', gets an empty error.
 */
const failures: Record<string, string> = {
  failed_permanent: 'O endereço não existe.',
  failed_temporary: 'A caixa de entrada está cheia.',
};
/** Users who haven't connected a mail account. */
const WITHOUT_ACCOUNT = ['sofia-camargo', 'carla-siqueira'];

/**
 * One side of a conversation. The uid decides whether that side gets a stored copy; contact_id
 * links the mails to a contact. A stranger has neither.
 */
interface Party {
  name: string;
  address: string;
  /** Set for users of the agency. */
  uid?: string;
  contact_id?: number;
}

interface Subject {
  subject: string;
  deal_id?: number | null;
  properties?: number[];
  private?: boolean;
  cc?: string[];
  folder?: Talk['folder'];
}

const paragraphs = (text: string): string => `<p>${text.replaceAll('\n', '</p><p>')}</p>`;

/** Wider than the e-mail pane, to show how it handles such e-mails. */
function wideTable(rows: string[][]): string {
  const cells = (row: string[], tag: string): string => row.map((cell) => `<${tag}>${cell}</${tag}>`).join('');
  // Row 0 holds the headings, so its index, being falsy, selects th and all later rows get td.
  const lines = rows.map((row, i) => `<tr>${cells(row, i ? 'td' : 'th')}</tr>`).join('');
  return `<table width="800" border="1" cellpadding="8" style="border-collapse:collapse;white-space:nowrap">${lines}</table>`;
}

/**
 * Returns undefined for a key that is no user's uid, which lets writeTalk go on to look for a
 * contact.
 */
function userParty(uid: string): Party | undefined {
  const profile = demoPeople.find((person) => person.profile.uid === uid)?.profile;
  return profile && { name: profile.fullname, address: profile.email, uid };
}

function contactParty(contact: StoredContact): Party {
  return { name: contact.name, address: emailsOf(contact)[0] ?? '', contact_id: contact.db_id };
}

function writeAccounts(services: Services, { database, name: agency }: DemoAgency): void {
  for (const { profile } of demoPeople) {
    const { uid, email, fullname, function: work, phones = [] } = profile;
    if (profile.database !== database || WITHOUT_ACCOUNT.includes(uid)) continue;
    const signature = `<p><b>${fullname}</b><br>${work} · ${agency}<br>${phones[0]?.number}</p>`;
    keepMailConfig(services, uid, {
      email,
      name: fullname,
      host: 'mail.kavori.local',
      status: MailStatus.Active,
      signature,
      display_signature: true,
    });
  }
}

export function writeDemoMails(services: Services, agency: DemoAgency, book: DemoBook): void {
  const { database, story } = agency;
  writeAccounts(services, agency);
  // An agency with this story gets its accounts but no messages.
  if (story === 'crowd') return;
  const writer = new TalkWriter(services, database, book);
  if (story === 'homes') {
    for (const talk of talks) writer.writeTalk(talk);
    writer.inventTalks();
  } else for (const talk of customerTalks) writer.writeTalk(talk);
  writer.countUnseen();
}

class TalkWriter {
  readonly #services: Services;
  readonly #database: string;
  readonly #book: DemoBook;
  readonly #random = randomNumbers(8101);
  /**
   * Uids that received at least one mail, in either folder. Each is counted once at the end
   * instead of after every insert.
   */
  readonly #mailboxes = new Set<string>();
  #count = 0;

  constructor(services: Services, database: string, book: DemoBook) {
    this.#services = services;
    this.#database = database;
    this.#book = book;
  }

  writeTalk({ user, with: other, deal, home, lines, subject, ...more }: Talk): void {
    // A pair is used as it stands. A string is tried as a uid first, so a contact whose key equals
    // a uid would never be found.
    const party =
      typeof other !== 'string'
        ? { name: other[0], address: other[1] }
        : (userParty(other) ?? contactParty(this.#book.find<StoredContact>('contact', other)));
    const about: Subject = {
      ...more,
      subject,
      deal_id: deal ? this.#book.find('deal', deal).db_id : null,
      properties: home ? [this.#book.find('property', home).db_id] : [],
    };
    this.#write(about, userParty(user)!, party, lines);
  }

  /** Adds two conversations for each deal in progress. */
  inventTalks(): void {
    // Every deal in the book is left out below, whether or not a letter mentions it.
    const told = new Set(this.#book.all('deal').map((deal) => deal.db_id));
    const deals = dealRecords(this.#services).all(this.#database, { status: 'in progress' });
    // Going through the list twice gives each deal two turns with different indexes. With 7 deals,
    // the first one takes exchange 0 and later 7 % 5 = 2.
    for (const [i, deal] of [...deals, ...deals].entries()) {
      const age = Math.floor((Date.now() - Date.parse(deal.created_at)) / DAY);
      const contact = deal.contact_id ? contactRecords(this.#services).get(this.#database, deal.contact_id) : undefined;
      // A deal needs an age of 3 days so that a message and a reply a day later both fall after
      // its creation.
      if (told.has(deal.db_id) || age < 3 || !deal.user || !contact || !emailsOf(contact).length) continue;
      const { subject, own, answer } = exchanges[i % exchanges.length]!;
      // Stays between 2 and 25 and below the deal's age. An age of 3 always gives 2; an age of 10
      // gives 2 to 9.
      const days = 2 + Math.floor(this.#random() * Math.min(age - 2, 24));
      // Minutes run from 10 to 58, so they have two digits without padding.
      const time = (hour: number): string => `${String(hour).padStart(2, '0')}:${10 + Math.floor(this.#random() * 49)}`;
      const lines: Line[] = [
        {
          own: true,
          when: [days, time(9 + (i % 4))],
          seen: 1 + (i % 3),
          text: `Olá, ${contact.firstname || contact.name}!\n${own}`,
        },
      ];
      // About six in ten get a reply, on the day after the first message.
      if (this.#random() < 0.6) lines.push({ when: [days - 1, time(14 + (i % 7))], text: answer });
      this.#write({ subject, deal_id: deal.db_id }, userParty(deal.user)!, contactParty(contact), lines);
    }
  }

  countUnseen(): void {
    for (const uid of this.#mailboxes) countUnseen(this.#services, this.#database, uid);
  }

  #write({ folder, subject, ...about }: Subject, user: Party, other: Party, lines: readonly Line[]): void {
    // Grows by one id per message: empty for the first, "<1…>" for the second, "<1…> <2…>" for the
    // third. The trim removes the space in front of the first id.
    let references = '';
    for (const [i, line] of lines.entries()) {
      const [from, to] = line.own ? [user, other] : [other, user];
      const message_id = `<${++this.#count}.${this.#database}@kavori.local>`;
      const received_at = momentOf(this.#book, line.when);
      const content = {
        ...about,
        subject: i ? `Re: ${subject}` : subject,
        body:
          paragraphs(line.text) + (line.table ? wideTable(line.table) : '') + (line.own ? '' : `<p>${from.name}</p>`),
        received_at,
        received_from: [from.address],
        received_from_name: [from.name],
        delivered_to: [to.address],
        delivered_name: [to.name],
        attachment: (line.files ?? []).map((name) => this.#file(name, from.name)),
        message_id,
        references,
        contact_id: other.contact_id ?? null,
      };
      const { failed: email_status = 'sent', seen: email_seen = 0 } = line;
      if (from.uid)
        this.#keep({
          ...content,
          uid: from.uid,
          folder: 'sent',
          sent: true,
          read: true,
          email_status,
          email_seen,
          error: failures[email_status] ?? '',
        });
      // Between colleagues both conditions hold, and the two copies share one message_id.
      if (to.uid) this.#keep({ ...content, uid: to.uid, folder: folder ?? 'INBOX', read: !line.unread });
      references = `${references} ${message_id}`.trim();
    }
  }

  #keep(given: Parameters<typeof newMail>[0]): void {
    const email = emailRecords(this.#services).insert(this.#database, newMail(given));
    this.#mailboxes.add(email.uid);
    // Mails with colleagues and strangers end here, as they have no contact to be recorded for.
    if (email.contact_id === null) return;
    const told = tellMail(this.#services, this.#database, email);
    // Only sent mails of the last 30 days are logged.
    if (told.sent && Date.parse(told.received_at) > Date.now() - 30 * DAY)
      logMail(this.#services, this.#database, told);
  }

  #file(name: string, author: string): EmailAttachment {
    const title = name.replace(/\.\w+$/, '');
    // The count is that of the current message, already raised before its files are made.
    const path = `demo/mails/${this.#database}-${this.#count}-${name.length}`;
    if (!name.endsWith('.pdf'))
      return { name, url: this.#services.files.put(path, 'image/svg+xml', Buffer.from(livingRoom(randomNumbers(7)))) };
    const document = plainPdf([
      [{ text: title, x: 0, bold: true, size: 16 }],
      [],
      [{ text: author, x: 0 }],
      [{ text: 'Documento de demonstração.', x: 0 }],
    ]);
    return { name, url: this.#services.files.put(path, 'application/pdf', document) };
  }
}
