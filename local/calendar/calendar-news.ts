import { isMeeting } from '#calendar/appointment-kinds';
import { differ } from '#core/utils/differ';
import { contactRecords } from '#local/contacts/contact-records';
import { forgetAppointment } from '#local/notifications/notifications';
import type { StoredProperty } from '#local/properties/property-records';
import type { Services } from '#local/services';
import { leadsElsewhere, placeOf } from './appointment-place.ts';
import { channelsTo, type Letter, writeToContact } from './calendar-notices.ts';
import { calendarRecords, type StoredItem, type Told } from './calendar-records.ts';
import { notifyOfLostMail, notifyOfNews } from './user-notices.ts';

type Known = Pick<Told, 'start' | 'end' | 'all_day' | 'place'>;

const isOver = ({ end }: Known): boolean => Date.parse(end) < Date.now();

/**
 * What somebody has to learn of an appointment: the difference between what they know and what is true now. `now` is
 * undefined if they needn't come.
 */
function newsFor(was: Known | undefined, now: Known | undefined): 'planned' | 'moved' | 'called_off' | undefined {
  if (!now) return was && !isOver(was) ? 'called_off' : undefined;
  if (!was) return 'planned';
  if (isOver(was) && isOver(now)) return undefined;
  const isAsKnown = was.start === now.start && was.all_day === now.all_day && !leadsElsewhere(was.place, now.place);
  return isAsKnown ? undefined : 'moved';
}

/** Everyone who takes part in the item, with what they have to know. Nobody takes part in a canceled one. */
function expectedAt(
  services: Services,
  database: string,
  item: StoredItem,
  homes: readonly StoredProperty[] = [],
): Told[] {
  if (item.status === 'canceled') return [];
  const { initial_date: start, final_date: end, all_day, contact_id, guests, notification_by, user } = item;
  const facts = { start, end, all_day, place: placeOf(services, database, item, homes) };
  const invited = new Set([contact_id ?? 0, ...guests.map((guest) => Number(guest.contact_id))]);
  return [
    { who: user, by: [], ...facts },
    ...[...invited].flatMap((who) => {
      const contact = contactRecords(services).get(database, who);
      return contact ? { who, by: channelsTo(contact, notification_by), ...facts } : [];
    }),
  ];
}

/**
 * Who knows what of the item. Store it before a change of the item. If one of its properties has changed already, pass
 * the property as it was.
 */
export const knownOf = (
  services: Services,
  database: string,
  item: StoredItem,
  homes?: readonly StoredProperty[],
): Told[] =>
  item.told ??
  expectedAt(services, database, item, homes).filter(({ who, by }) => typeof who === 'string' || by.length);

export interface Act {
  /** The uid of the user who acts, and therefore knows of it. */
  by: string;
  /** Whether contacts are told of the plans and moves of meetings. They are always told if they needn't come. */
  invites: boolean;
  /** Tells the contacts of any item, also if they know everything already. */
  again?: boolean;
  /** Whether the items were deleted. */
  deleted?: boolean;
}

/**
 * Tells everyone concerned what an act on items means for them. Call it after every act, with all the items that it has
 * affected; `told` must hold what people knew before. Each person gets one message for each kind of news, about the next
 * item. Contacts get one for each new place.
 */
export function announce(
  services: Services,
  database: string,
  items: readonly StoredItem[],
  { by, invites, again = false, deleted = false }: Act,
): void {
  const letters = new Map<string, Letter & { to: Told }>();
  /** Contacts who know everything already. */
  const informed: [to: Told, item: StoredItem][] = [];
  const write = (to: Told, letter: Letter): void => {
    const key = `${letter.news} ${to.who} ${letter.news === 'moved' && typeof to.who === 'number' ? to.place : ''}`;
    const known = letters.get(key);
    letters.set(key, known ? { ...known, further: true } : { ...letter, to });
  };
  for (const item of items.toSorted((a, b) => a.initial_date.localeCompare(b.initial_date))) {
    const known = knownOf(services, database, item);
    const expected = deleted ? [] : expectedAt(services, database, item);
    if (!expected.length) forgetAppointment(services, database, item.db_id);
    // It has taken place.
    if (item.done) continue;
    const told: Told[] = [];
    let outdated = false;
    for (const who of new Set([...known, ...expected].map((one) => one.who))) {
      const [was, now] = [known, expected].map((some) => some.find((one) => one.who === who));
      const change = newsFor(was, now);
      const news = change === 'called_off' && expected.length ? 'left' : change;
      const letter: Letter | undefined = news && { news, item, was };
      if (typeof who === 'string') {
        outdated ||= !!news;
        if (now) told.push(now);
        if (letter && who !== by) write((now ?? was)!, letter);
      } else if (!now) {
        if (letter) write(was!, letter);
      } else {
        const isTold = (again || (invites && isMeeting(item.kind))) && now.by.length > 0 && !isOver(now);
        const last = isTold ? now : was;
        if (last) told.push(last);
        if (isTold && letter) write(now, letter);
        else if (isTold) informed.push([now, item]);
      }
    }
    if (outdated) forgetAppointment(services, database, item.db_id);
    if (!deleted && differ(told, item.told)) calendarRecords(services).update(database, item.db_id, { told });
  }
  if (again && ![...letters.values()].some(({ to }) => typeof to.who === 'number'))
    for (const [to, item] of informed) write(to, { news: 'planned', item });
  for (const { to, ...letter } of letters.values())
    if (typeof to.who === 'string') notifyOfNews(services, database, to.who, letter);
    else if (!writeToContact(services, database, to.who, to, letter))
      notifyOfLostMail(services, database, to.who, letter);
}
