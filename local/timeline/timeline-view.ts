/*
 * Turns stored history entries into the items that one user gets, leaving out what this user may
 * not know. `item` is the entry point: it builds the details, then the link, and both ask the same
 * private checks about deals, contacts and owners. Texts are cleaned first, and the rules for
 * single types of entries then replace fields of the result. Lookups and decisions are kept for
 * the life of the view, so a view belongs to one request and doesn't notice later changes of rules
 * or records.
 */
import { clockAt, today } from '#core/dates/instant';
import type { UserProfile } from '#core/user/user-profile';
import { contactRecords } from '#local/contacts/contact-records';
import { seesContact } from '#local/contacts/contact-rights';
import { zoneOf } from '#local/calendar/clocks';
import { seesDeal } from '#local/deals/deal-access';
import { dealRecords } from '#local/deals/deal-records';
import { readKey } from '#local/mail/mail-history';
import { emailRecords } from '#local/mail/mail-records';
import { MailView } from '#local/mail/mail-view';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import { hiddenFrom, knownProperty } from '#local/properties/property-rights';
import type { Call } from '#local/rest/api';
import { allows, levelOn } from '#local/rest/rights';
import type { Services } from '#local/services';
import { readsOnce } from '#local/store/reads-once';
import type { ActivityDetails, DateState, TimelineItem, TimelineLink } from '#timeline/timeline-item';
import { hiddenWords, namesOf, streetsOf, UNNAMED, withoutWords } from './known-text.ts';
import { activityIn, activityTypes, isOverdue, type StoredEntry } from './history.ts';

type Caller = Pick<Call, 'database' | 'user' | 'rules'>;

/** Replaces the details of a deal that the user may not see. */
const UNNAMED_DEAL = {
  deal_key: '',
  deal_title: '',
  deal_description: '',
  deal_pipeline_group_name: '',
  deal_lost_reason: '',
  links_timeline: [],
};
/** Replaces the details of an e-mail that the user may not read. */
const UNREAD_MAIL = {
  user_mail_key: '',
  email_subject: UNNAMED,
  email_body: '',
  email_address_to: [UNNAMED],
  email_address_from: [UNNAMED],
};
/**
 * In lower case, so types of links such as `Person` must be lowered before they are compared.
 */
const CONTACTS: readonly string[] = ['person', 'organization', 'lead'];
/** Events of leases and contracts that tell amounts. Properties and customers have them in their histories, too. */
const AGREED_AMOUNTS: readonly unknown[] = ['lease_readjusted', 'contract_readjusted', 'contract_value_changed'];

/**
 * Places have the form `kind:id`. For `['person:5', 'deal:7']` and the kind `deal` this gives
 * `['7']`, as text and not as a number.
 */
const idsIn = (of: readonly string[], kinds: readonly string[]): string[] =>
  of.flatMap((place) => (kinds.includes(place.split(':')[0]!) ? place.split(':')[1]! : []));

/** Shows entries to one user. Looks up each contact, user and property only once. */
export class TimelineView {
  readonly #services: Services;
  readonly #call: Caller;
  readonly #zone: string;
  readonly #mail: MailView;
  readonly #readsLeases: boolean;
  /**
   * Keys start with what they hold, such as `deal:` or `contact:`, because ids of different kinds
   * may be equal.
   */
  readonly #once = readsOnce();

  constructor(services: Services, call: Caller) {
    this.#services = services;
    this.#call = call;
    this.#zone = zoneOf(services, call.user.uid);
    this.#mail = new MailView(services, call);
    this.#readsLeases = allows(levelOn(call.rules, 'lease_management'), 'read');
  }

  /**
   * A deal that may not be seen hides the whole link; otherwise `#link` still checks for a
   * contact. The client's own id goes back only to the user who sent it, without the prefix: for
   * `ana-martins`, `ana-martins:device-1` becomes `device-1`.
   */
  item(entry: StoredEntry): TimelineItem {
    const { db_id, type, at, by, links, status, client_id } = entry;
    const name = by && this.#userName(by);
    return {
      db_id: String(db_id),
      type,
      created_at: at,
      created_by: name ? { name } : null,
      details: this.#details(entry),
      ...(links && { links: this.#seesDealOf(entry) ? this.#link(entry, links) : hidden(links) }),
      ...(status && { status }),
      ...(client_id?.startsWith(`${this.#call.user.uid}:`) && { _id: client_id.slice(this.#call.user.uid.length + 1) }),
    };
  }

  #details(entry: StoredEntry): Record<string, unknown> {
    // The order of the spreads matters: the later ones overwrite fields that `#texts` returned.
    // The cases below return at the first match, so each must start from `details` and not from
    // `entry.details`, or hidden words would come back.
    const { db_id, type, links, future } = entry;
    const details: Record<string, unknown> = {
      ...this.#texts(entry),
      ...(!this.#seesDealOf(entry) && UNNAMED_DEAL),
      ...(AGREED_AMOUNTS.includes(entry.details['title']) && !this.#readsLeases && { content: '' }),
    };
    if (type === 'email') return this.#mayReadMail(details) ? details : { ...details, ...UNREAD_MAIL };
    if (type === 'association') return { ...details, contact_name: this.#associated(details) };
    if (type === 'note') return { ...details, db_key: String(db_id) };
    // The number would identify a contact as well as a name does, so it is shortened when the link
    // is hidden.
    if (type === 'whatsapp_message' && links && !this.#mayKnow(entry, links))
      return { ...details, whatsapp_number: shortened(String(details['whatsapp_number'] ?? '')) };
    // The code is looked up in the caller's database. An address that comes from another database
    // therefore stays as it is.
    const { property_code: code, property_address: street, database } = details as Record<string, string>;
    if (code && street && database === this.#call.database)
      return { ...details, property_address: this.#streetOf(code, street) };
    if (!activityTypes.includes(type)) return details;
    // The address of an activity is a pair of property code and street. Only planned activities
    // get a state by date; past ones are done unless they were canceled.
    const { status, properties, address } = activityIn({ details });
    return {
      ...details,
      date_status: future ? this.#dateState(activityIn({ details })) : status === 'canceled' ? 'canceled' : 'done',
      ...(properties && { properties: properties.map((property) => this.#visited(property)) }),
      ...(address && { address: [address[0], this.#streetOf(address[0]!, address[1]!)] }),
    };
  }

  /**
   * Removes names and streets that the user may not see from colleagues' texts. Notes stay complete, because the client
   * sends them back when they are edited.
   */
  #texts(entry: StoredEntry): Record<string, unknown> {
    // The author and the responsible user get the full text.
    const { type, details } = entry;
    if (type === 'note' || this.#isOwn(entry)) return details;
    const about = aboutOf(entry);
    // Entries about the same contacts and properties share one list of words, so the list is built
    // once for them.
    const words = this.#once(`words:${JSON.stringify(about)}`, () => hiddenWords(this.#services, this.#call, about));
    // Hiding words isn't enough if the entry links a property to its owner. Then the property and
    // its address are also dropped from the details, and the names of all its owners and its
    // streets are removed from the texts.
    const owned = this.#ofHiddenOwners(entry);
    if (!owned.length) return withoutWords(details, words);
    const owners = owned
      .flatMap((home) => home.owners)
      .flatMap(({ id }) => contactRecords(this.#services).get(this.#call.database, id) ?? []);
    const { properties, address, ...told } = details as Partial<ActivityDetails>;
    const isOwned = (code = ''): boolean => owned.some((home) => home.code === code);
    const known = {
      ...told,
      ...(properties && { properties: properties.filter(({ code }) => !isOwned(code)) }),
      ...(address && !isOwned(address[0]) && { address }),
    };
    return withoutWords(known, [...words, ...owners.flatMap(namesOf), ...owned.flatMap(streetsOf)]);
  }

  /**
   * Being responsible for an activity counts like having written it.
   */
  #isOwn({ by, details }: StoredEntry): boolean {
    return [by, details['responsible']].includes(this.#call.user.uid);
  }

  /**
   * The properties of an entry that is also about their owners, if the user may not know these. The client of one's own
   * deal is known.
   */
  #ofHiddenOwners(entry: StoredEntry): StoredProperty[] {
    // An entry qualifies only if it names both a property and one of that property's owners. With
    // contact 5 and property 9, property 9 is returned if 5 is among its owners and the user may
    // not know them. Any deal of the user among the places lifts this for the whole entry.
    const { database, user } = this.#call;
    const { contacts, properties } = aboutOf(entry);
    const ownDeal = (id: string): boolean => dealRecords(this.#services).get(database, id)?.user === user.uid;
    if (!contacts.length || this.#isOwn(entry) || idsIn(entry.of, ['deal']).some(ownDeal)) return [];
    return properties.flatMap((id) => {
      const home = this.#property(id);
      const owns = home?.owners.some((owner) => contacts.includes(String(owner.id)));
      return home && owns && hiddenFrom(this.#call, home).owners ? home : [];
    });
  }

  #associated({ contact_code: code, contact_name: name }: Record<string, unknown>): unknown {
    // A contact that no longer exists has no rights to check, so the stored name stays.
    const contact = contactRecords(this.#services).byCode(this.#call.database, String(code));
    return contact && !seesContact(this.#call, contact) ? UNNAMED : name;
  }

  #mayReadMail({ user_mail_key: key }: Record<string, unknown>): boolean {
    // Without a stored e-mail there is nothing to check, and the entry is shown as it is.
    const email = emailRecords(this.#services).byCode(this.#call.database, readKey(String(key)).code);
    return !email || this.#mail.mayRead(email, true);
  }

  #dateState(activity: ActivityDetails): DateState {
    // Overdue is tested first. An activity that began on an earlier day but isn't overdue then
    // counts as `today`, because of `<=`. Both days are taken in the user's time zone.
    const now = today(this.#zone);
    if (isOverdue(activity, now)) return 'overdue';
    const { days, initial_date } = activity;
    return (days?.[0] ?? clockAt(new Date(initial_date), this.#zone).day) <= now ? 'today' : 'scheduled';
  }

  #property(id: string): StoredProperty | undefined {
    return this.#once(`property:${id}`, () => propertyRecords(this.#services).get(this.#call.database, id));
  }

  #visited({ db_id, code }: { db_id: string; code: string }): NonNullable<ActivityDetails['properties']>[number] {
    // Shows the current code and cover photo. For a missing property, the stored code remains and
    // the thumbnail is empty.
    const property = this.#property(db_id);
    return { db_id, code: property?.code ?? code, thumbnail: property?.cover_photo?.url ?? '' };
  }

  /** The address of a property, without the street if the user may not see it. */
  #streetOf(code: string, street: string): string {
    // A hidden street is replaced by neighborhood and city, and an empty part leaves no stray
    // comma.
    const home = this.#once(`home:${code}`, () => propertyRecords(this.#services).byCode(this.#call.database, code));
    if (!home || knownProperty(this.#call, home).address) return street;
    return [home.neighborhood, home.city].filter(Boolean).join(', ');
  }

  /** Hides the name of a contact that the user may not see. */
  #link(entry: StoredEntry, link: TimelineLink): TimelineLink {
    return this.#mayKnow(entry, link) ? link : hidden(link);
  }

  /** Whether the entry may name its deal. */
  #seesDealOf({ type, of, by, links, details }: StoredEntry): boolean {
    // Where the deal is named depends on the type: in the details for `deal`, among the places for
    // `property_reserve` (`deal:7` gives `7`), and otherwise in the link.
    const about = {
      deal: details['deal_key'] as string,
      property_reserve: of.find((place) => place.startsWith('deal:'))?.slice('deal:'.length),
    }[type];
    const id = about ?? (links?.type === 'Deal' && links.link_id);
    // Entries without a deal, the user's own entries and those of deals that no longer exist pass.
    return (
      !id ||
      by === this.#call.user.uid ||
      this.#once(`deal:${id}`, () => {
        const deal = dealRecords(this.#services).get(this.#call.database, id);
        return !deal || seesDeal(this.#services, this.#call, deal);
      })
    );
  }

  #mayKnow(entry: StoredEntry, { type, link_id }: TimelineLink): boolean {
    if (!link_id || !CONTACTS.includes(type.toLowerCase())) return true;
    // This depends on the entry, so it must stay outside the cached check below, whose key holds
    // only the contact.
    if (this.#ofHiddenOwners(entry).some((home) => home.owners.some((owner) => String(owner.id) === link_id)))
      return false;
    return this.#once(`contact:${link_id}`, () => {
      const contact = contactRecords(this.#services).get(this.#call.database, link_id);
      return !contact || seesContact(this.#call, contact);
    });
  }

  #userName(uid: string): string {
    return this.#once(
      `user:${uid}`,
      () => this.#services.documents.get<UserProfile>('usersProfile', uid)?.fullname ?? '',
    );
  }
}

/** The contacts and properties that an entry is about. */
function aboutOf({ of, links, details }: StoredEntry): { contacts: string[]; properties: string[] } {
  // A linked contact counts even if the entry isn't in that contact's history.
  const linked = links?.link_id && CONTACTS.includes(links.type.toLowerCase()) ? [links.link_id] : [];
  // The properties of visits have their own entries, so `of` doesn't contain them.
  const visited = ((details['properties'] ?? []) as { db_id: string }[]).map(({ db_id }) => db_id);
  return {
    contacts: [...new Set([...idsIn(of, CONTACTS), ...linked])],
    properties: [...idsIn(of, ['property']), ...visited],
  };
}

/**
 * Only the type survives, so neither the id nor the code of the record is sent.
 */
const hidden = ({ type }: TimelineLink): TimelineLink => ({ type, title: UNNAMED });

/** "(11)...06" */
function shortened(number: string): string {
  // `(11) 98114-2050` becomes `(11)...50`: the first four characters and the last two. An empty
  // number stays empty.
  return number && `${number.slice(0, 4)}...${number.slice(-2)}`;
}
