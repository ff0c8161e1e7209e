/*
 * Supplies calendar items as flat rows for reports, together with the fields, filters and groups
 * that a report can use. The rows method brings the item series up to date, drops the items that
 * the reader may not read, and joins each remaining one with its contact, property and deal.
 * Joined records pass through the reader's rights before their details are shown, and missing ones
 * leave empty texts. Some row values are no report fields, but serve the viewer's choices of user
 * and pipeline.
 */
import { allAppointmentKinds } from '#calendar/appointment-kinds';
import { wordsOf } from '#core/markup/words-of';
import { calendarRecords, isOver, isOpen, type StoredItem } from '#local/calendar/calendar-records';
import { levelOnItem } from '#calendar/calendar-levels';
import { knownTexts } from '#local/calendar/calendar-rights';
import { continueSeries } from '#local/calendar/series';
import { contactRecords, type StoredContact } from '#local/contacts/contact-records';
import { knownContact } from '#local/contacts/contact-rights';
import { seesDeal } from '#local/deals/deal-access';
import { dealRecords } from '#local/deals/deal-records';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import { knownProperty } from '#local/properties/property-rights';
import { allows } from '#local/rest/rights';
import { addressLine } from '#properties/address-line';
import { namesOfUsers } from './report-people.ts';
import { fields, groupedBy, onDate, onValue, onWord, type ReportSource } from './report-source.ts';

/**
 * The order matters: a canceled item is reported as such whether or not it is open, and only open
 * items can be overdue.
 */
function statusOf(item: StoredItem, now: number): string {
  if (item.status === 'canceled') return 'canceled';
  if (!isOpen(item)) return 'done';
  return isOver(item, now) ? 'overdue' : 'scheduled';
}

/** The activities of the agency's calendars. */
export const calendarSource: ReportSource = {
  source: 'calendar',
  area: 'calendar',
  fields: fields(
    { date_at_time: 'initial_date final_date created_at', string: '!type !status' },
    'title type status initial_date final_date user contact_name deal_title property_code property_address property_neighborhood property_city location description created_at',
  ),
  filters: [
    onDate('initial_date'),
    onDate('final_date'),
    onDate('created_at'),
    onValue('type', allAppointmentKinds()),
    onValue('status', ['scheduled', 'overdue', 'done', 'canceled']),
    onWord('title'),
  ],
  groups: ['type', 'status', 'user'].map((name) => groupedBy(name)),
  rows(services, reader) {
    const { database } = reader;
    // Runs before the items are read, so that whatever it stores is part of this report.
    continueSeries(services, database);
    // One moment serves all rows, so that two items with the same end can't get different
    // statuses.
    const now = Date.now();
    const nameOf = namesOfUsers(services);
    // Many items can share a contact or property, so each is fetched once per report. Missing
    // records are remembered too, which is why the lookups test has() and not the value.
    const contacts = new Map<number, StoredContact | undefined>();
    const properties = new Map<number, StoredProperty | undefined>();
    const contactOf = (id: number | null): StoredContact | undefined => {
      if (id === null) return undefined;
      if (!contacts.has(id)) contacts.set(id, contactRecords(services).get(database, id));
      const contact = contacts.get(id);
      // The map holds the stored record, and the reader's rights are applied on each use.
      return contact && knownContact(reader, contact);
    };
    const propertyOf = (id: number | undefined): StoredProperty | undefined => {
      if (id === undefined) return undefined;
      if (!properties.has(id)) properties.set(id, propertyRecords(services).get(database, id));
      const property = properties.get(id);
      return property && knownProperty(reader, property);
    };
    return calendarRecords(services)
      .all(database)
      .filter((item) => allows(levelOnItem(reader, item), 'read'))
      .map((item) => {
        // A row has room for one property and one deal, so an item with several is reported with
        // the first of each.
        const property = propertyOf(item.properties[0]?.id);
        const link = item.links.find(({ type }) => type === 'Deal');
        const deal = link && dealRecords(services).get(database, link.link_id);
        const { title, description } = knownTexts(services, reader, item);
        // Group and stage are written as texts because the viewer's choices arrive as texts and
        // are compared strictly: a stage 7 must become '7' to match.
        return {
          id: item.db_id,
          title,
          type: item.kind,
          status: statusOf(item, now),
          initial_date: item.initial_date,
          final_date: item.final_date,
          user: nameOf(item.user),
          user_id: item.user,
          contact_name: contactOf(item.contact_id)?.name ?? '',
          deal_title: deal && seesDeal(services, reader, deal) ? deal.title : '',
          pipeline_group: String(deal?.group ?? ''),
          pipeline: String(deal?.stage ?? ''),
          property_code: property?.code ?? '',
          property_address: addressLine(property),
          property_neighborhood: property?.neighborhood ?? '',
          property_city: property?.city ?? '',
          location: item.location?.address ?? '',
          description: wordsOf(description),
          created_at: item.created_at,
        };
      });
  },
};
