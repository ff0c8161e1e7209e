/*
 * Connects the calendar to deals, properties, contacts and user hand-overs by giving those areas
 * functions to call, so they need not import the calendar's records themselves.
 * registerHookHandlers sets them all for one Services object. Some answer questions, such as which
 * visits a deal or property has, or whether planned visits block a deletion. Others react to
 * changes: they pass items and series to another user, announce moved homes to those concerned, or
 * notify hosts whose home is lost. Both ways of passing on items go through giveItems, which keeps
 * histories and appointments in step.
 */
import { levelOnItem } from '#calendar/calendar-levels';
import type { DealVisit } from '#deals/deal';
import { contactRecords } from '#local/contacts/contact-records';
import { seesContact } from '#local/contacts/contact-rights';
import { passesOnActivities, visitsOfDeal } from '#local/deals/deal-hooks';
import { dealRecords } from '#local/deals/deal-records';
import { propertyRecords } from '#local/properties/property-records';
import { knownProperty } from '#local/properties/property-rights';
import { occupiesProperties, tellsHosts, tellsVisitors, visitsOfProperty } from '#local/properties/property-hooks';
import type { Call } from '#local/rest/api';
import { allows } from '#local/rest/rights';
import type { Services } from '#local/services';
import { forgetAppointment } from '#local/notifications/notifications';
import { registerDeletionGuard } from '#local/store/deletion-guards';
import { addressLine } from '#properties/address-line';
import { registerHandOverStep } from '#local/users/hand-over';
import type { PropertyVisitContact } from '#properties/property-answers';
import { announce, knownOf } from './calendar-news.ts';
import { knownTexts } from './calendar-rights.ts';
import { calendarRecords, calendarSeries, type StoredItem } from './calendar-records.ts';
import { updateHistories } from './calendar-histories.ts';
import { notifyOfLostHome } from './user-notices.ts';

type Caller = Pick<Call, 'database' | 'user' | 'rules'>;

/** Sets the hooks of other areas that need the calendar. */
export function registerHookHandlers(services: Services): void {
  const records = calendarRecords(services);
  // Canceled visits are dropped here, and the rest come in order of start, on which
  // visitsOfProperty relies.
  const visits = (database: string, where: Parameters<typeof records.all>[1]): StoredItem[] =>
    records.all(database, { kind: 'visit', ...where }, ['start']).filter((visit) => visit.status !== 'canceled');
  // An opinion on the single property wins over the one on the whole visit. With ??, a stored
  // false still counts as an opinion; only null or a missing property falls back.
  const opinion = (visit: StoredItem, property: number): boolean | null =>
    visit.properties.find(({ id }) => id === property)?.visit_liked ?? visit.visit_liked;

  // Gives one row per property, so a visit to two homes yields two rows with the same
  // calendar_item_db_id. A visit without a property that can be found still yields one row, with
  // property null.
  visitsOfDeal.set(services, (call, deal) =>
    visits(call.database, { links: { has: `Deal:${deal}` } }).flatMap((visit) => {
      const { db_id, initial_date: date } = visit;
      const shown = visit.properties.flatMap(({ id }): DealVisit[] => {
        const property = visitedProperty(services, call, id);
        const liked = opinion(visit, id);
        // An opinion of null leaves both flags false, which is how "not said yet" differs from a
        // dislike.
        const [like, notLike] = [liked === true, liked === false];
        return property ? [{ calendar_item_db_id: String(db_id), property, like, notLike, date }] : [];
      });
      if (shown.length) return shown;
      return [{ calendar_item_db_id: String(db_id), property: null, like: false, notLike: false, date }];
    }),
  );

  // Passes on the open items that the former user has for this deal; closed ones stay with that
  // user.
  passesOnActivities.set(services, (database, { db_id, user }, from) => {
    const where = { user: from, open: true, links: { has: `Deal:${db_id}` } };
    const given = records.all(database, where);
    giveItems(services, database, given, user);
    // Several items may share a series, so the set updates each series once. Items outside a
    // series have null here and are skipped. The series needs the new user too, because items
    // written ahead later copy its content.
    for (const id of new Set(given.map(({ series }) => series))) {
      const series = id ? calendarSeries(services).get(database, id) : undefined;
      if (series) calendarSeries(services).update(database, series.db_id, { content: { ...series.content, user } });
    }
  });

  visitsOfProperty.set(services, (call, id) => {
    const { database } = call;
    /** The latest visit of each contact. */
    const latest = new Map<number, StoredItem>();
    // Only visits that are no longer open count as made.
    const made = visits(database, { properties: { has: String(id) }, open: false });
    // Visits come by start, so a later one overwrites an earlier one of the same contact. Visits
    // without a contact are left out here but still count in the totals.
    for (const visit of made) if (visit.contact_id) latest.set(visit.contact_id, visit);
    const contacts = [...latest].toReversed().flatMap(([contact_id, visit]): PropertyVisitContact[] => {
      const contact = contactRecords(services).get(database, contact_id);
      // Contacts that are gone or that the caller may not see are missing from the list, while
      // property_visits and likes still include their visits.
      if (!contact || !seesContact(call, contact)) return [];
      const { name, profile_image_url, tags, type: contact_type, code } = contact;
      return [
        {
          name,
          profile_image_url,
          tags,
          contact_type,
          code,
          visit_liked: opinion(visit, id),
          last_visit: visit.initial_date,
        },
      ];
    });
    // Counts visits, not people: a contact who liked the home on two visits adds two. Null and
    // false both add nothing.
    const likes = made.filter((visit) => opinion(visit, id)).length;
    return { property_visits: made.length, likes, contacts };
  });

  // The times are given to every caller, so that the property shows as occupied; the title is
  // added only with the right to read the visit. Spreading false adds no field.
  occupiesProperties(services, (call, id) =>
    visits(call.database, { properties: { has: String(id) } }).map((visit) => ({
      db_id: String(visit.db_id),
      calendar_item_type: 'visit',
      initial_date: visit.initial_date,
      final_date: visit.final_date,
      ...(allows(levelOnItem(call, visit), 'read') && { title: knownTexts(services, call, visit).title }),
    })),
  );
  /** Past visits keep nothing from being deleted, even if nobody has marked them as done. */
  const isToBeVisited = (database: string, where: Parameters<typeof records.all>[1]): boolean =>
    records.count(database, { kind: 'visit', open: true, end: { from: new Date().toISOString() }, ...where }) > 0;
  // The guard answers with a reason that stops the deletion, or undefined to let it pass.
  registerDeletionGuard(services, 'property', (database, id) =>
    isToBeVisited(database, { properties: { has: String(id) } }) ? 'propertyHasVisits' : undefined,
  );
  registerDeletionGuard(services, 'contact', (database, contact) =>
    isToBeVisited(database, { contact }) ? 'contactHasVisit' : undefined,
  );

  // The homes arrive as they were before the change and are compared with what is stored now. A
  // home that is gone counts as moved, as does one with another address line or neighborhood.
  tellsVisitors.set(services, (database, homes, by) => {
    const moved = homes.filter((before) => {
      const now = propertyRecords(services).get(database, before.db_id);
      return !now || addressLine(now) !== addressLine(before) || now.neighborhood !== before.neighborhood;
    });
    // Keyed by item, so a visit to two moved homes is announced once.
    const visited = new Map(
      moved
        .flatMap(({ db_id }) => records.all(database, { open: true, properties: { has: String(db_id) } }))
        .map((item) => [item.db_id, item]),
    );
    // An item with an address of its own does not take place at the home's address, so the move
    // does not concern it.
    const items = [...visited.values()]
      .filter(({ location }) => !location?.address)
      .map((item) => ({ ...item, told: knownOf(services, database, item, moved) }));
    announce(services, database, items, { by, invites: true });
  });

  /** Whether the visit's deal is a rental, or else all open deals of the visitor are. */
  const isForRent = (database: string, { links, contact_id }: StoredItem): boolean => {
    const linked = links.flatMap(({ type, link_id }) =>
      type === 'Deal' ? (dealRecords(services).get(database, link_id) ?? []) : [],
    );
    // Linked deals decide alone. The visitor's deals in progress are read only when no linked deal
    // is found and the item has a contact.
    const deals =
      linked.length || !contact_id
        ? linked
        : dealRecords(services).all(database, { contact: contact_id, status: 'in progress' });
    // The length check is needed because every() is true for an empty list. One deal to buy among
    // several rentals makes the answer false.
    return deals.length > 0 && deals.every(({ interest }) => interest !== 'buy');
  };
  tellsHosts.set(services, (database, home, takers, { stillForSale } = { stillForSale: false }) => {
    const where = { kind: 'visit', open: true, end: { from: new Date().toISOString() } };
    // Visits of the takers are passed over, and a visit without a contact is compared as 0. When
    // the home is still for sale, only visits for rent have lost it.
    for (const visit of records.all(database, { ...where, properties: { has: String(home.db_id) } }, ['start']))
      if (!takers.includes(visit.contact_id ?? 0) && (!stillForSale || isForRent(database, visit)))
        notifyOfLostHome(services, database, visit, home);
  });

  // Without "everything", only open items move and closed ones stay with the former user. The
  // number returned counts items, not series.
  registerHandOverStep(services, 'calendar', ({ database, from, to, everything }) => {
    const own = records.all(database, { user: from, ...(!everything && { open: true }) });
    giveItems(services, database, own, to);
    // Unended series move in both cases, or they would go on writing items for the user who has
    // left them.
    for (const { db_id, content } of calendarSeries(services).all(database, { ended: false }))
      if (content.user === from)
        calendarSeries(services).update(database, db_id, { content: { ...content, user: to } });
    return own.length;
  });
}

/** Gives items to another user without notices: the caller sends one about everything that the user receives. */
export function giveItems(services: Services, database: string, items: readonly StoredItem[], to: string): void {
  for (const item of items) {
    // What the former user had been told now counts as told to the new one. This must use the item
    // as read before the update, while item.user is still the former user.
    const told = knownOf(services, database, item).map((one) => (one.who === item.user ? { ...one, who: to } : one));
    updateHistories(services, database, calendarRecords(services).update(database, item.db_id, { user: to, told })!);
    forgetAppointment(services, database, item.db_id);
  }
}

/**
 * Gives null for a property that is no longer stored, which makes visitsOfDeal leave it out.
 */
function visitedProperty(services: Services, call: Caller, id: number): DealVisit['property'] {
  const property = propertyRecords(services).get(call.database, id);
  if (!property) return null;
  const { code, address, address_complement, neighborhood, city, status, property_situation, cover_photo } =
    knownProperty(call, property);
  return {
    db_id: String(id),
    code,
    address,
    address_complement,
    neighborhood,
    city,
    status,
    property_situation,
    available_digital_real_estate: property.available_digital_real_estate,
    profile_image_url: cover_photo?.url ?? null,
  };
}
