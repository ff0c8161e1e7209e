/*
 * Turns stored calendar items into the replies that clients get, as one user may see them. `item`
 * copies the plain fields and has the private methods look up the contact, deals, properties and
 * user, cut out what the rules keep back, and cope with records that are gone. One store of
 * lookups serves the whole view, so a list built with the same view reads a shared record once.
 */
import type { CalendarItem } from '#calendar/calendar-item';
import type { UserProfile } from '#core/user/user-profile';
import { contactRecords, type StoredContact } from '#local/contacts/contact-records';
import { knownContact } from '#local/contacts/contact-rights';
import { seesDeal } from '#local/deals/deal-access';
import { dealRecords } from '#local/deals/deal-records';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import { knownProperty } from '#local/properties/property-rights';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { readsOnce } from '#local/store/reads-once';
import { nameOrCode, UNNAMED } from '#local/timeline/known-text';
import { knownTexts } from './calendar-rights.ts';
import { calendarSeries, type StoredItem } from './calendar-records.ts';
import { codeOf } from './calendar-histories.ts';

/** Builds the replies with calendar items for one user. Records that several items name are read once. */
export class CalendarView {
  readonly #services: Services;
  readonly #call: Pick<Call, 'database' | 'user' | 'rules'>;
  /**
   * Keys start with the kind of record, as in `contact:12` and `property:12`, so equal ids don't
   * clash. A view keeps what it has read, so use a new one after records change.
   */
  readonly #once = readsOnce();

  constructor(services: Services, call: Pick<Call, 'database' | 'user' | 'rules'>) {
    this.#services = services;
    this.#call = call;
  }

  item(stored: StoredItem): CalendarItem {
    const { db_id, kind, all_day, initial_date, final_date, timezone, done, status } = stored;
    const { notification_by, visit_liked, show_observations, series } = stored;
    const { title, description } = knownTexts(this.#services, this.#call, stored);
    const contact = this.#contact(stored.contact_id);
    const repeats = series
      ? this.#once(`series:${series}`, () => calendarSeries(this.#services).get(this.#call.database, series))
      : undefined;
    return {
      db_id,
      type: kind,
      item_type: kind,
      title,
      description,
      all_day,
      initial_date,
      final_date,
      timezone,
      done,
      status,
      parent: contact
        ? {
            db_id: String(contact.db_id),
            type: contact.type,
            name: nameOrCode(this.#services, this.#call.database, contact),
            code: contact.code,
            profile_image_url: contact.profile_image_url,
          }
        : null,
      links: stored.links.map((link) => ({ ...link, ...this.#named(link) })),
      properties: stored.properties.flatMap((property) => this.#property(property)),
      location: stored.location ?? {},
      notification_by,
      guests: stored.guests.map((guest) => {
        // Guests hold the contact's id as text. Number makes it fit the records, and an empty id
        // becomes 0, for which #contact looks nothing up. A guest whose contact isn't found keeps
        // the name stored with the item.
        const known = this.#contact(Number(guest.contact_id));
        return known ? { ...guest, name: nameOrCode(this.#services, this.#call.database, known) } : guest;
      }),
      recurring: {},
      user: this.#user(stored.user),
      created_by: stored.created_by,
      visit_liked,
      show_observations,
      ...(repeats && { recurring_details: repeats.recurring }),
    };
  }

  /** A deal's present title if the user may see it; the code of a lease or contract. */
  #named({ type, link_id }: StoredItem['links'][number]): { title?: string; link_code?: string } {
    const { database } = this.#call;
    if (type !== 'Deal') return codeOf(this.#services, database, { type, link_id });
    // A hidden deal gets the placeholder as its title. For a deal that is gone, the empty result
    // leaves the title stored in the link, because the caller spreads this over it.
    return this.#once(`deal:${link_id}`, () => {
      const deal = dealRecords(this.#services).get(database, link_id);
      return deal ? { title: seesDeal(this.#services, this.#call, deal) ? deal.title : UNNAMED } : {};
    });
  }

  /**
   * Returns a list of one or none, so that flatMap drops a property that no longer exists.
   */
  #property({ id, visit_liked }: StoredItem['properties'][number]): CalendarItem['properties'] {
    const property = this.#once(`property:${id}`, (): StoredProperty | undefined =>
      propertyRecords(this.#services).get(this.#call.database, id),
    );
    if (!property) return [];
    const { code, address, address_complement, latitude, longitude, cover_photo } = knownProperty(this.#call, property);
    return [
      {
        db_id: String(id),
        code,
        address,
        ...(address_complement && { address_complement }),
        latitude,
        longitude,
        profile_image_url: cover_photo?.url ?? null,
        visit_liked,
      },
    ];
  }

  /**
   * An item without a contact has a null id, and then the records aren't asked.
   */
  #contact(id: number | null): StoredContact | undefined {
    return this.#once(`contact:${id}`, () => {
      const contact = id ? contactRecords(this.#services).get(this.#call.database, id) : undefined;
      return contact && knownContact(this.#call, contact);
    });
  }

  #user(uid: string): CalendarItem['user'] {
    // Profiles lie in the shared documents under the user's uid, not in the records of one
    // database. Without a profile the reply's user is null, and empty optional fields are left
    // out.
    const profile = this.#once(`user:${uid}`, () => this.#services.documents.get<UserProfile>('usersProfile', uid));
    if (!profile) return null;
    const { fullname, nickname, profile_image_url } = profile;
    return { uid, fullname, ...(nickname && { nickname }), ...(profile_image_url && { profile_image_url }) };
  }
}
