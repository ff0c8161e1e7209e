/*
 * Invents a past for a demo agency from records that must already be stored: contacts, links,
 * deals, properties and calendar items. `writeDemoHistory` goes from the arrival of each contact
 * through relationships, talks about open deals and the story's notes to logs and revisions.
 * `writeNote` serves both random and scripted notes, and also logs the recent ones for their
 * author. Dates are derived from the records or counted back from today, so the demo stays
 * current.
 */
import { contactLinks, contactRecords, phonesOf, type StoredContact } from '#local/contacts/contact-records';
import { calendarRecords } from '#local/calendar/calendar-records';
import { detailsOf } from '#local/calendar/calendar-histories';
import { dealRecords, type StoredDeal } from '#local/deals/deal-records';
import type { DemoAgency } from '#local/demo/agencies';
import { type DemoBook, randomNumbers } from '#local/demo/book';
import { propertyRecords } from '#local/properties/property-records';
import type { Services } from '#local/services';
import type { TimelineNote } from '#timeline/timeline-note';
import { tellAssociation } from '../contact-events.ts';
import { leadMessages, messages, notes, storyNotes } from './demo-words.ts';
import { writeDemoRevisions } from './demo-revisions.ts';
import { type HistoryParent, linkTo, tellHistory } from '../history.ts';
import { logUser } from '../user-logs.ts';

const DAY = 86_400_000;

/** Writes notes, messages and the users' logs. */
export function writeDemoHistory(services: Services, agency: DemoAgency, book: DemoBook): void {
  const { database, story } = agency;
  // One generator serves the arrivals and then the talks, so an additional draw in the first
  // shifts every choice in the second.
  const random = randomNumbers(7001);
  const contacts = contactRecords(services).all(database);
  tellArrivals(services, database, contacts, random);
  for (const link of contactLinks(services).all(database)) {
    const to = contactRecords(services).get(database, link.to);
    // The relationship is signed and dated like the contact it points to. If that one is missing,
    // the fallbacks have no effect, because `tellAssociation` then writes nothing.
    tellAssociation(services, database, link, to?.manager ?? '', to?.created_at);
  }
  const open = dealRecords(services).all(database, { status: 'in progress' });
  for (const deal of open) tellTalks(services, database, deal, random);
  // The time of a scripted note follows from its age: 3 days ago gives 13:31. Hours stay within 10
  // to 17 and minutes within 10 to 58, so both have two digits without padding.
  if (story === 'homes')
    for (const { about, by, days, text, deal } of storyNotes)
      writeNote(services, database, {
        parent:
          about[0] === 'property'
            ? ['property', book.find('property', about[1]).db_id]
            : contactPlace(book.find<StoredContact>('contact', about[1])),
        by,
        at: book.at(-days, `${10 + (days % 8)}:${10 + ((days * 7) % 49)}`),
        text,
        ...(deal && { deal: book.find<StoredDeal>('deal', deal) }),
      });
  writeLogs(services, database, book);
  writeDemoRevisions(services, agency, book);
}

/**
 * The type of a contact is also the kind of parent its history is kept under.
 */
const contactPlace = ({ type, db_id }: StoredContact): [HistoryParent, number] => [type, db_id];

/** Leads from the site get their message, other leads a note. */
function tellArrivals(
  services: Services,
  database: string,
  contacts: readonly StoredContact[],
  random: () => number,
): void {
  const homes = propertyRecords(services).all(database, { active: true, status: 'available', building: false });
  for (const [i, contact] of contacts.entries()) {
    const { type, media_source, created_at: at, manager: by } = contact;
    // Drawn for every contact, also for those that don't use it. Without homes the index is 0 and
    // `home` is undefined, so leads get the plain event.
    const home = homes[Math.floor(random() * homes.length)];
    // A lead with this source counts as not coming from the site, so it gets the plain event too.
    const asked = type === 'lead' && home && media_source !== 'Indicação';
    const details = asked
      ? {
          property_code: home.code,
          property_address: home.address,
          database,
          message: leadMessages[i % leadMessages.length],
        }
      : { title: type === 'lead' ? 'lead_created' : 'contact_created' };
    // A message from the site has no user as its author. A plain event names the manager, if there
    // is one.
    tellHistory(services, database, {
      of: [contactPlace(contact)],
      type: asked ? 'lead' : 'system',
      details,
      at,
      ...(by && !asked && { by }),
    });
  }
}

/** Most deals get a note, and those in progress get messages. */
function tellTalks(services: Services, database: string, deal: StoredDeal, random: () => number): void {
  const contact = deal.contact_id ? contactRecords(services).get(database, deal.contact_id) : undefined;
  // Returns before any draw, so skipped deals don't use up random numbers.
  if (!contact || !deal.user) return;
  const since = Date.parse(deal.created_at);
  // Maps a share of the deal's life to a date: for a deal created 10 days ago, 0.3 gives 7 days
  // ago. Shares below 1 keep the date before now if the deal was created in the past.
  const some = (share: number): string => new Date(since + (Date.now() - since) * share).toISOString();
  if (random() < 0.7)
    writeNote(services, database, {
      parent: contactPlace(contact),
      by: deal.user,
      at: some(0.3 + random() * 0.4),
      text: notes[deal.number % notes.length]!,
      deal,
    });
  const [phone] = phonesOf(contact);
  // Half of the deals whose contact has a phone get no message. Without a phone nothing is drawn.
  if (!phone || random() < 0.5) return;
  // One message is filed under both the contact and the deal.
  tellHistory(services, database, {
    of: [contactPlace(contact), ['deal', deal.db_id]],
    type: 'whatsapp_message',
    details: {
      message: messages[deal.number % messages.length]!.replace('{name}', contact.firstname || contact.name),
      whatsapp_number: phone.number,
      whatsapp_status: random() < 0.8 ? 'read' : 'delivered',
      simulated: true,
    },
    links: linkTo(contact),
    by: deal.user,
    at: some(0.1 + random() * 0.8),
  });
}

/**
 * `parent` is where the note was written. A `deal` adds a second history and a link to it.
 */
interface DemoNote {
  parent: [HistoryParent, number];
  by: string;
  at: string;
  text: string;
  deal?: StoredDeal;
}

function writeNote(services: Services, database: string, { parent, by, at, text, deal }: DemoNote): void {
  const mentioned = /@user:([\w-]+)/.exec(text)?.[1];
  const profile = mentioned
    ? services.documents.get<{ fullname: string; nickname: string }>('usersProfile', mentioned)
    : undefined;
  const link = deal && { type: 'Deal', link_id: String(deal.db_id), title: deal.title };
  const note: TimelineNote = {
    parent_id: String(parent[1]),
    parent_type: parent[0],
    links_timeline: link ? [link] : [],
    type: 'note',
    content: text,
    users_mentioned: profile ? [{ name: profile.fullname, db_id: mentioned!, nickname: profile.nickname }] : [],
  };
  const of: [HistoryParent, number][] = [parent, ...(deal ? [['deal', deal.db_id] as [HistoryParent, number]] : [])];
  // Written before the log, which refers to the entry by its id.
  const entry = tellHistory(services, database, {
    of,
    type: 'note',
    details: { ...note },
    by,
    at,
    ...(link && { links: link }),
  });
  // Older notes stay in the history but get no log, in line with the month that `writeLogs`
  // covers.
  if (Date.parse(at) < Date.now() - 30 * DAY) return;
  logUser(services, database, by, {
    log_type: 'note',
    action: 'create',
    at,
    details: { ...note, db_key: String(entry.db_id) },
    ...(link && { links: link }),
  });
}

/** Writes the last month of all users' logs. */
function writeLogs(services: Services, database: string, book: DemoBook): void {
  // ISO dates in UTC sort like the times they stand for, so the strings can be compared directly
  // below.
  const [from, now] = [new Date(Date.now() - 30 * DAY).toISOString(), new Date().toISOString()];
  const users = new Set<string>();
  for (const item of calendarRecords(services).all(database, { start: { from }, series: 0 })) {
    // The query limits the start, not the creation: an appointment for tomorrow that was entered
    // 40 days ago is skipped here.
    if (item.created_at < from || !item.user) continue;
    // Logins are written below for the users of these items, while the entry itself goes to the
    // one who created the item.
    users.add(item.user);
    const contact = item.contact_id ? contactRecords(services).get(database, item.contact_id) : undefined;
    const details = { ...detailsOf(services, database, item), link_name: contact?.name ?? '' };
    logUser(services, database, item.created_by, {
      log_type: item.kind,
      action: 'create',
      details,
      at: item.created_at,
    });
  }
  for (const deal of dealRecords(services).all(database)) {
    // A deal dated after now is left out, since a log can't tell of something yet to come.
    if (deal.created_at < from || deal.created_at > now || !deal.user) continue;
    const details = {
      title: deal.title,
      code: String(deal.number),
      db_key: String(deal.db_id),
      db_id: String(deal.db_id),
      database,
    };
    logUser(services, database, deal.user, { log_type: 'deal', action: 'create', details, at: deal.created_at });
  }
  for (const [i, uid] of [...users].entries())
    for (let day = -21; day <= 0; day++) {
      // Date and weekday are both read in UTC, so the machine's time zone can't shift them. 0 is
      // Sunday and 6 is Saturday.
      const weekend = [0, 6].includes(new Date(`${book.day(day)}T12:00:00Z`).getUTCDay());
      // Spreads the logins over 08:10 to 08:54: three days ago, the first user came at 08:19 and
      // the second at 08:30. Squaring the day keeps the remainder from becoming negative.
      const at = book.at(day, `08:${10 + ((i * 11 + day * day) % 45)}`);
      // Today's login is missing until its time has passed.
      if (!weekend && at < now) logUser(services, database, uid, { log_type: 'user', action: 'login', at });
    }
}
