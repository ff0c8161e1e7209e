/*
 * Builds what the client gets for a deal, as far as the caller may see it. `card` gives the short
 * form, `whole` lays the remaining fields over that card, and `details` adds the full contact and
 * the stages. Lookups of groups, stages, contacts, properties and users share one cache, and
 * contacts and properties are cut to the caller's rights before they enter it. A view therefore
 * belongs to one caller and one reply: it can miss changes that are saved after its first lookup.
 */
import { type Contact, fillContact } from '#contacts/contact';
import type { UserProfile } from '#core/user/user-profile';
import { pick } from '#core/utils/pick';
import type { Deal, DealCommission, DealContact, DealDetails, DealLink, DealParticipant, DealUser } from '#deals/deal';
import { contactRecords, type StoredContact } from '#local/contacts/contact-records';
import { knownContact, seesContact } from '#local/contacts/contact-rights';
import { toContact } from '#local/contacts/contact-view';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import { knownProperty } from '#local/properties/property-rights';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { fieldDefinitions } from '#local/settings/custom-fields';
import { nameOrCode } from '#local/timeline/known-text';
import { readsOnce } from '#local/store/reads-once';
import { seesDeal } from './deal-access.ts';
import { commissionFields, commissionKey, dealRecords, plainFields, type StoredDeal } from './deal-records.ts';
import { fitsWish } from './matching.ts';
import {
  pipelineGroups,
  stagesOf,
  type StoredGroup,
  type StoredStage,
  toGroup,
  toStage,
} from './pipelines/pipeline-records.ts';
import { lastActivities, plannedActivities } from './planned.ts';
import { reserveRecords } from './reserves/reserve-records.ts';
import { commissionBooks, visitsOfDeal } from './deal-hooks.ts';

type Caller = Pick<Call, 'user' | 'rules' | 'database'>;

/**
 * Milliseconds, as in the values of `Date`: 24 × 60 × 60 × 1000.
 */
const DAY = 86_400_000;
/** Days for which a property counts as new. */
const NEWS = 7;

/**
 * Converts deals for the reply to one user: as cards of a board, as rows, or whole. It caches people, stages and
 * properties, because many deals share them.
 */
export class DealView {
  readonly #services: Services;
  readonly #call: Caller;
  /**
   * All kinds of records share this cache, so each key needs its prefix: group 5 and contact 5
   * would otherwise be taken for each other.
   */
  readonly #once = readsOnce();
  /**
   * Taken once, so that all deals of a reply are measured against the same moment.
   */
  readonly #now = Date.now();

  constructor(services: Services, call: Caller) {
    this.#services = services;
    this.#call = call;
  }

  card(deal: StoredDeal): Partial<Deal> {
    const { title, description, status, value, interest, date_close, lost_reason, created_at, updated_at } = deal;
    const group = this.group(deal.group);
    // A stage's position on the card is its index in this list plus 1. A stage that is not in the
    // list gets position 0 and an empty name.
    const stages = this.stages(deal.group);
    const stage = stages.find((one) => one.db_id === deal.stage);
    // The plans of the whole database are gathered once, and each further card only looks up its
    // deal. The keys are ids as text. A deal without an entry has nothing planned, which gives
    // zero counts.
    const planned = this.#once('planned', () => plannedActivities(this.#services, this.#call.database)).get(
      String(deal.db_id),
    );
    // Only open deals are marked as lacking activities or as having new homes. The counts of
    // activities and of expired reserves are given for closed deals too.
    const open = status === 'in progress';
    const stagnant_days = this.daysInStage(deal);
    return {
      ...this.#keys(deal),
      title,
      description,
      status,
      value,
      interest,
      ...(interest === 'vacation_rental' && { vacation_start: deal.vacation_start, vacation_end: deal.vacation_end }),
      date_close,
      lost_reason,
      created_at,
      updated_at,
      pipeline_group_id: deal.group,
      pipeline_group_key: group?.description_key ?? '',
      pipeline_group_name: group?.name ?? '',
      stage: deal.stage,
      stage_name: stage?.name ?? '',
      stage_position: stages.findIndex((one) => one.db_id === deal.stage) + 1,
      stage_count: stages.length,
      favorite: deal.favorite > 0,
      contact: this.contactCard(deal.contact_id),
      user: this.user(deal.user),
      stagnant: this.isStagnant(deal),
      stagnant_days,
      without_activities: open && !planned,
      activities_scheduled: planned?.scheduled ?? 0,
      activities_overdue: planned?.overdue ?? 0,
      reserves_expired: reserveRecords(this.#services).count(this.#call.database, {
        deal: deal.db_id,
        status: 'expired',
      }),
      flag: open && this.hasNews(deal) ? ['new_home'] : [],
    };
  }

  /**
   * The order of the spreads matters: the card overrides the plain fields, and the entries after
   * it override the card, as `updated_at` does.
   */
  whole(deal: StoredDeal): Deal {
    const { database } = this.#call;
    const group = this.group(deal.group);
    const { last_entry: _entry, moved: _moved, values, contact_id } = deal;
    // Only listed fields are copied. A field added to the stored deal does not reach the client
    // until it is in one of these lists or is set by `card` or here.
    const plain = pick(deal, [...plainFields, ...commissionFields]);
    const lastActivity = lastActivities(this.#services, database, deal.updated_at, deal)(deal);
    // The commission books are asked only if an entry has a transaction. Without books or
    // transactions the list is empty, so no entry counts as fixed.
    const hasBooked = deal.commissions.some((entry) => entry.has_transaction);
    const fixed = (hasBooked && commissionBooks.get(this.#services)?.fixed(database, deal)) || [];
    return {
      ...plain,
      ...(this.card(deal) as Deal),
      // Activities count as changes, so that the page shows the last interaction.
      updated_at: lastActivity > deal.updated_at ? lastActivity : deal.updated_at,
      pipeline_group: group
        ? { ...toGroup(this.#services, this.#call, group), pipelines: this.stages(deal.group).map(toStage) }
        : null,
      contact_id: contact_id === null ? null : String(contact_id),
      contact_type: this.contact(contact_id)?.type ?? '',
      commissions: deal.commissions.map((entry) => ({
        ...this.#commission(entry),
        db_id: commissionKey(deal.db_id, entry.db_id),
        ...(entry.has_transaction && { is_adjustable: !fixed.includes(entry.db_id) }),
      })),
      profile: deal.profile.map((profile, i) => ({ ...profile, profile_idx: i, deal_id: String(deal.db_id) })),
      participants: deal.participants.map((participant) => this.#participant(participant)),
      fields: fieldDefinitions(this.#services).grouped(database, 'deals_and_cards', {
        values,
        pipelineGroup: String(deal.group),
      }),
      // This field is a request to release the lease. Clients send it back with the whole deal, so it must be false.
      send_for_lease_online: false,
      network: null,
      proposal: null,
      visits: visitsOfDeal.get(this.#services)?.(this.#call, deal.db_id) ?? [],
      properties_presented: deal.properties_presented.map((shown) => {
        // Undefined if there is no such property; the address saved at the presentation then
        // remains, with no complement or photo.
        const home = this.property(shown.property_id);
        // Show the current address if the reader may see it: the user who presented the property may not have seen the
        // street.
        const property_address = home ? home.address : shown.property_address;
        const { address_complement = '', cover_photo } = home ?? {};
        // `shown` comes first, so that the address chosen above replaces the saved one.
        return { ...shown, property_address, address_complement, photo: cover_photo?.url ?? '' };
      }),
      deals_links: this.#links(deal),
    };
  }

  /**
   * The contact is null both when the deal has none and when its record is not found.
   */
  details(deal: StoredDeal): DealDetails {
    const contact = this.contact(deal.contact_id);
    return {
      deal: this.whole(deal),
      contact: contact ? this.#wholeContact(contact) : null,
      pipelines: this.stages(deal.group).map(toStage),
    };
  }

  group(id: number): StoredGroup | undefined {
    return this.#once(`group:${id}`, () => pipelineGroups(this.#services).get(this.#call.database, id));
  }

  stages(group: number): StoredStage[] {
    return this.#once(`stages:${group}`, () => stagesOf(this.#services, this.#call.database, group));
  }

  /** The contact, without what the user may not see. */
  contact(id: number | string | null): StoredContact | undefined {
    // The id may be a number or text: 12 and '12' share a key. Null, 0 and an empty string skip
    // the lookup.
    return this.#once(`contact:${id}`, () => {
      const contact = id ? contactRecords(this.#services).get(this.#call.database, id) : undefined;
      return contact && knownContact(this.#call, contact);
    });
  }

  /** The property, without what the user may not see. */
  property(id: number | string): StoredProperty | undefined {
    // Deals often present the same property, and the trimmed copy is kept, so the rights are
    // applied once for each property.
    return this.#once(`property:${id}`, () => {
      const property = propertyRecords(this.#services).get(this.#call.database, id);
      return property && knownProperty(this.#call, property);
    });
  }

  user(uid: string): DealUser | null {
    // Null means that no user is set. A uid without a profile still gives a record, with the name
    // 'user_not_found', so that the client can tell the two apart.
    if (!uid) return null;
    const profile = this.#once(`user:${uid}`, () => this.#services.documents.get<UserProfile>('usersProfile', uid));
    return { db_id: uid, name: profile?.fullname ?? 'user_not_found', image_url: profile?.profile_image_url ?? null };
  }

  daysInStage({ moved }: Pick<StoredDeal, 'moved'>): number {
    // Counts full days only: 47 hours in a stage are 1 day.
    return Math.floor((this.#now - Date.parse(moved.at)) / DAY);
  }

  isStagnant(deal: StoredDeal): boolean {
    // A missing stage or limit becomes 0, which turns the check off.
    const limit = this.stages(deal.group).find((stage) => stage.db_id === deal.stage)?.stagnant_after ?? 0;
    // The limit itself counts: with a limit of 3, a deal is stagnant from 72 hours on. Closed
    // deals never are.
    return deal.status === 'in progress' && limit > 0 && this.daysInStage(deal) >= limit;
  }

  /** Whether a new property matches what the contact looks for. */
  hasNews(deal: StoredDeal): boolean {
    const group = this.group(deal.group);
    const stage = this.stages(deal.group).find((one) => one.db_id === deal.stage);
    // The search needs a profile to match, the group for its price range, and a stage with the
    // radar switched on. Checking this first spares the query for properties on boards that do not
    // use it.
    if (!deal.profile.length || !group || !stage?.radar_enabled) return false;
    // One query serves all deals of the reply. The upper bound for `age` is 604,800,000 minus the
    // current time, so it is negative: for a time kept with its sign reversed, it means no earlier
    // than seven days ago.
    const news = this.#once('news', () =>
      propertyRecords(this.#services).all(this.#call.database, {
        active: true,
        building: false,
        status: 'available',
        age: { to: NEWS * DAY - this.#now },
      }),
    );
    // One property that fits one profile is enough. The deal supplies interest and value, but its
    // list of profiles must be replaced by a single one, because `fitsWish` compares one search at
    // a time.
    return news.some((property) =>
      deal.profile.some((profile) => fitsWish(property, { ...deal, range: group.range_value, profile })),
    );
  }

  #keys({ db_id, number }: StoredDeal): Pick<Deal, 'db_id' | 'db_key' | 'code'> {
    // The client gets ids as text. Its `code` is the deal's number, not the stored `code`.
    return { db_id: String(db_id), db_key: String(db_id), code: String(number) };
  }

  contactCard(contact_id: number | null): DealContact | null {
    // Goes through `contact`, so the card shows no more than the trimmed record holds.
    const contact = this.contact(contact_id);
    if (!contact) return null;
    const { db_id, type: contact_type, code, name, profile_image_url: image_url } = contact;
    return { db_id: String(db_id), contact_type, code, name, image_url };
  }

  #wholeContact(contact: StoredContact): Contact {
    // Spread last below, so that the id stays text. It is also all that a user without access to
    // the contact gets; `fillContact` supplies the rest.
    const key = { db_id: String(contact.db_id), code: contact.code, type: contact.type };
    return seesContact(this.#call, contact)
      ? { ...toContact(this.#services, this.#call.database, contact, this.#call), ...key }
      : fillContact(key);
  }

  #commission({ contact_id, ...entry }: StoredDeal['commissions'][number]): DealCommission {
    // An entry's `contact_id` may belong to a contact or be the uid of a user, so the contact is
    // tried first. An id that matches neither appears as a user named 'user_not_found'.
    const contact = this.contact(contact_id);
    const user = contact ? undefined : this.user(contact_id);
    return {
      ...entry,
      contact: {
        db_id: contact_id,
        code: contact?.code ?? '',
        type: contact?.type ?? 'user',
        name: contact ? nameOrCode(this.#services, this.#call.database, contact) : (user?.name ?? ''),
        profile_image_url: contact?.profile_image_url ?? user?.image_url ?? null,
      },
    };
  }

  #participant(participant: StoredDeal['participants'][number]): DealParticipant {
    // Unlike a commission, a participant has no user to fall back on. If the contact is not found,
    // the saved type stays and the name is 'contact_not_found'.
    const contact = this.contact(participant.participant_id);
    return {
      ...participant,
      participant_type: contact?.type ?? participant.participant_type,
      name: contact ? nameOrCode(this.#services, this.#call.database, contact) : 'contact_not_found',
      photo: contact?.profile_image_url ?? '',
      code: contact?.code ?? '',
    };
  }

  #links({ links }: StoredDeal): Deal['deals_links'] {
    // The keys come from stored link types. Without a prototype, a type such as 'constructor'
    // finds no inherited value, and `??=` can create its list.
    const groups: Record<string, DealLink[]> = Object.create(null);
    for (const { type, deal_id } of links) {
      const deal = dealRecords(this.#services).get(this.#call.database, deal_id);
      // Links to deals that are gone or that the caller may not see are left out without notice,
      // so the reply can hold fewer links than the deal does.
      if (!deal || !seesDeal(this.#services, this.#call, deal)) continue;
      const user = this.user(deal.user);
      (groups[type] ??= []).push({
        deal_id,
        description_key: this.group(deal.group)?.description_key ?? '',
        deal_code: String(deal.number),
        tiltle: deal.title,
        status: deal.status,
        user_name: user?.name ?? '',
        user_profile_image_url: user?.image_url ?? null,
      });
    }
    return groups;
  }
}
