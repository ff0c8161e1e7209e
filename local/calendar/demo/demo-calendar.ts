/*
 * Fills a demo agency's calendar according to its story, turning plain `DemoItem` descriptions
 * into stored items. Single items pass through one `Diary`, which remembers the hours already
 * taken for each user, so items written earlier keep their time and later ones move. Repeated
 * tasks go through `startSeries` instead and neither look at nor reserve those hours. Stored story
 * items are kept in the book under their key, and the demo history is written last, when the items
 * exist.
 */
import type { CalendarItemKind } from '#calendar/calendar-enums';
import { contactRecords } from '#local/contacts/contact-records';
import { dealRecords, type StoredDeal } from '#local/deals/deal-records';
import type { DemoAgency } from '#local/demo/agencies';
import { type DemoBook, randomNumbers } from '#local/demo/book';
import { customers } from '#local/demo/story';
import type { Services } from '#local/services';
import { propertyRecords } from '#local/properties/property-records';
import { writeDemoHistory } from '#local/timeline/demo/demo-history';
import { historyRecords } from '#local/timeline/history';
import { emptyContent } from '../calendar-changes.ts';
import { calendarRecords, type ItemContent, type StoredItem } from '../calendar-records.ts';
import { demoSeries, type DemoItem, storyItems } from './demo-items.ts';
import { newItem, startSeries } from '../series.ts';
import { updateHistories } from '../calendar-histories.ts';

const HOUR = 3_600_000;
const QUARTER = HOUR / 4;
/**
 * The most properties that get an inspection, which also limits how far the inspections spread
 * over the calendar.
 */
const INSPECTED = 24;
/** How long before its time a deal's item was created. */
const PLANNED = 3 * 24 * HOUR;

/** Fills the users' calendars: the story's visits and calls, the visits of deals, inspections and weekly tasks. */
export function writeDemoCalendar(services: Services, agency: DemoAgency, book: DemoBook): void {
  // Agencies with this story get neither calendar items nor the history written at the end.
  if (agency.story === 'crowd') return;
  const diary = new Diary(services, agency.database);
  if (agency.story === 'homes') {
    // The story's items come first because other demo data refers to them. Items from deals and
    // inspections then have to find hours around them.
    for (const item of storyItems(book)) {
      const stored = diary.write(item);
      if (item.key) book.keep('calendar_item', item.key, stored);
    }
    takeOverPlans(services, agency.database, diary);
    for (const item of [...visitsOfDeals(services, agency.database), ...inspections(services, agency.database, book)])
      diary.write(item);
  } else {
    for (const item of roundsOf(agency, book)) diary.write(item);
  }
  for (const { recurring, from, minutes, title, user } of demoSeries(agency, book))
    diary.repeat(recurring, { kind: 'task', title, user, at: from, minutes });
  writeDemoHistory(services, agency, book);
}

/** Writes items at free hours of their users' days. */
class Diary {
  readonly #services: Services;
  readonly #database: string;
  /**
   * Holds one entry for each user and hour in which an item starts, as `user:hours since 1970`.
   */
  readonly #taken = new Set<string>();
  /**
   * Read once, so that all items of a run are judged past or future against the same moment.
   */
  readonly #now = Date.now();

  constructor(services: Services, database: string) {
    this.#services = services;
    this.#database = database;
  }

  write(item: DemoItem): StoredItem {
    const start = this.#freeTime(item);
    const times = {
      initial_date: new Date(start).toISOString(),
      final_date: new Date(start + (item.minutes ?? 60) * 60_000).toISOString(),
    };
    // An explicit `done` wins, even for a past item. Without it, an item counts as done if it has
    // started and was not canceled.
    const done = item.done ?? (!item.canceled && start < this.#now);
    // Creation lies three days before the start, but at least an hour in the past. An item that
    // started yesterday was created four days ago; one that starts in ten days would be created in
    // seven, so it gets an hour ago instead.
    const created = new Date(Math.min(start - PLANNED, this.#now - HOUR)).toISOString();
    // A given `created_at` is used only if it is earlier than the computed time. Both are compared
    // as text, which works for ISO times in the same format.
    const stored = calendarRecords(this.#services).insert(
      this.#database,
      newItem(this.#content(item), times, item.user, {
        done,
        status: item.canceled ? 'canceled' : 'active',
        created_at: item.created_at && item.created_at < created ? item.created_at : created,
        // It was marked an hour after its start.
        ...((done || item.canceled) && { updated_at: new Date(Math.min(start + HOUR, this.#now)).toISOString() }),
      }),
    );
    updateHistories(this.#services, this.#database, stored);
    return stored;
  }

  /**
   * Starts the series, then finds its items through the shared `series` value and marks those done
   * whose end has already passed. Later ones stay open.
   */
  repeat(recurring: Parameters<typeof startSeries>[2], item: DemoItem): void {
    const start = Date.parse(item.at);
    const times = { initial_date: item.at, final_date: new Date(start + (item.minutes ?? 60) * 60_000).toISOString() };
    const first = startSeries(this.#services, this.#database, recurring, this.#content(item), times, item.user);
    const records = calendarRecords(this.#services);
    for (const { db_id } of records.all(this.#database, {
      series: first!.series,
      end: { to: new Date(this.#now).toISOString() },
    }))
      records.update(this.#database, db_id, { done: true });
  }

  /**
   * Starts from the empty content of the kind, so fields that a demo item lacks keep their
   * defaults. A home without an opinion is stored with `visit_liked` null, and a deal becomes a
   * link with its id as text.
   */
  #content({ kind, title, description = '', user, contact = null, deal, homes = [], by = [] }: DemoItem): ItemContent {
    return {
      ...emptyContent(kind),
      title,
      description,
      user,
      timezone: -3,
      contact_id: contact,
      links: deal ? [{ type: 'Deal', link_id: String(deal.db_id), title: deal.title }] : [],
      properties: homes.map(([id, visit_liked = null]) => ({ id, visit_liked })),
      notification_by: by,
    };
  }

  /**
   * Rounds the time down to a quarter of an hour, then moves it on by whole hours until the user
   * has no item starting in that hour. With 10:10 and 10:40 for the same user, the first becomes
   * 10:00 and the second 10:30, which shares the hour and so moves to 11:30. A fixed item skips
   * the search but still reserves its hour, so later items avoid it.
   */
  #freeTime({ at, user, fixed }: DemoItem): number {
    let start = Math.floor(Date.parse(at) / QUARTER) * QUARTER;
    // A function rather than a value, because `start` changes in the loop and the key must follow
    // it.
    const key = (): string => `${user}:${Math.floor(start / HOUR)}`;
    while (!fixed && this.#taken.has(key())) start += HOUR;
    this.#taken.add(key());
    return start;
  }
}

/** Turns the calls and tasks that deals have planned into calendar items. */
function takeOverPlans(services: Services, database: string, diary: Diary): void {
  const entries = historyRecords(services);
  for (const entry of entries.all(database, { future: true, activity: '' })) {
    // The entry names what it belongs to in texts such as `deal:12`; cutting off the first five
    // characters leaves the id.
    const place = entry.of.find((one) => one.startsWith('deal:'));
    const deal = place ? dealRecords(services).get(database, place.slice(5)) : undefined;
    // Plans that belong to no stored deal stay in the history as they are.
    if (!deal) continue;
    const { title, initial_date } = entry.details as { title: string; initial_date: string };
    // The calendar item replaces the entry, so the plan does not remain in both places. The item
    // is written with `done: false`, which keeps it open even if its time has passed.
    entries.remove(database, entry.db_id);
    diary.write({
      kind: entry.type as CalendarItemKind,
      title,
      at: initial_date,
      minutes: 30,
      user: deal.user,
      contact: deal.contact_id,
      deal,
      done: false,
      created_at: entry.at,
    });
  }
}

/** Writes a visit for each property that a deal says was shown, and a call after the latest visits. */
function visitsOfDeals(services: Services, database: string): DemoItem[] {
  // One sequence serves all deals: two numbers for each visit, for the opinion and then the
  // cancellation, and one for each call. Another draw in between would shift the results of
  // everything after it.
  const random = randomNumbers(3305);
  const recent = new Date(Date.now() - 75 * 24 * HOUR).toISOString();
  const now = new Date().toISOString();
  return dealRecords(services)
    .all(database, { presented: { not: '' } })
    .flatMap((deal): DemoItem[] => {
      const contact = deal.contact_id ? contactRecords(services).get(database, deal.contact_id) : undefined;
      // Only showings in person with a date in the past become visits. The dates are compared as
      // text.
      const shown = deal.properties_presented.filter(
        ({ date, source }) => source === 'in person' && date && date < now,
      );
      if (!contact || !shown.length) return [];
      const about = { user: deal.user, contact: contact.db_id, deal };
      const visits = shown.map(({ date, property_id }): DemoItem => ({
        kind: 'visit',
        title: `Visita com ${contact.name}`,
        at: date!,
        ...about,
        homes: [[Number(property_id), opinionIn(deal, random())]],
        canceled: random() < 0.06,
      }));
      const last = visits.at(-1)!;
      if (last.at < recent || last.canceled) return visits;
      // The call follows 23 hours after the visit, so a visit at 15:00 leads to a call at 14:00
      // the next day. It is left out if that time is still to come, if the visit was canceled or
      // if it is more than 75 days old.
      const at = new Date(Date.parse(last.at) + 23 * HOUR).toISOString();
      if (at > now) return visits;
      return [
        ...visits,
        {
          kind: random() < 0.6 ? 'call' : 'whatsapp',
          title: `Saber de ${contact.name} como foi a visita`,
          at,
          minutes: 15,
          ...about,
        },
      ];
    });
}

/**
 * With chances spread evenly from 0 to 1, a fifth of the visits have no opinion. For a lost deal,
 * a quarter of all visits were liked and 55 % not; for other deals, 65 % were liked and 15 % not.
 */
function opinionIn({ status }: StoredDeal, chance: number): boolean | null {
  if (chance < 0.2) return null;
  return status === 'lost' ? chance > 0.75 : chance > 0.35;
}

/** Yearly inspections of rented properties. */
function inspections(services: Services, database: string, book: DemoBook): DemoItem[] {
  const rented = propertyRecords(services).all(database, { status: 'rented', building: false, active: true });
  // The days run from 24 days ago for the first property to 15 days ahead for the 24th: 23 × 1.7
  // rounds to 39, less 24. Morning and afternoon alternate.
  return rented.slice(0, INSPECTED).map(({ db_id, address }, i): DemoItem => ({
    kind: 'task',
    title: `Vistoria: ${address}`,
    user: 'leticia-prado',
    at: book.at(Math.round(i * 1.7) - 24, i % 2 ? '14:30' : '10:00'),
    minutes: 60,
    homes: [[db_id]],
  }));
}

/** An administrator of condominiums visits the customers and calls them in between. */
function roundsOf({ administrator }: DemoAgency, book: DemoBook): DemoItem[] {
  return customers.flatMap(({ key, name, service }, i) => {
    const contact = book.find('contact', key).db_id;
    // Each customer has a date every 14 days, from the latest back to the earliest, with
    // inspections in even rounds and calls in odd ones. The first customer's days are 10, -4, -18
    // and so on to -88; each further customer comes two days later.
    return Array.from({ length: 8 }, (_, round): DemoItem => {
      const call = round % 2 === 1;
      return {
        kind: call ? 'call' : 'task',
        title: call ? `Ligar para o síndico do ${String(name)}` : `Vistoria: ${service}`,
        at: book.at(i * 2 + 10 - round * 14, call ? '11:00' : '14:00'),
        minutes: call ? 20 : 90,
        user: administrator,
        contact,
      };
    });
  });
}
