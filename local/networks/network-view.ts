/*
 * Builds the answers about networks, members and invitations as one particular user may see them.
 * The row of a list is the base; the full network extends it with members, agencies and totals,
 * and first decides how much the user may see of a private network. Profiles and agencies go
 * through one memory per instance, so changes made after the first read don't show.
 */
import type { UserProfile } from '#core/user/user-profile';
import type { Services } from '#local/services';
import { readsOnce } from '#local/store/reads-once';
import { fillNetwork, type Network, type NetworkInvitation, type NetworkMember } from '#networks/network';
import { profileSeenBy } from './acquaintance.ts';
import {
  allProfiles,
  isAgencyIn,
  type StoredMembership,
  partOf,
  peopleOf,
  type StoredNetwork,
  unseenPlace,
  type Who,
} from './network-records.ts';
import { type Partner, partnerOf } from './partners.ts';
import { closedTogether } from './proposal-records.ts';
import { countNewOffers, countOffers } from './shared-properties.ts';

/** Shows networks to one user. People and agencies in several networks are read once. */
export class NetworkView {
  readonly #services: Services;
  readonly #who: Who;
  readonly #once = readsOnce();

  constructor(services: Services, who: Who) {
    this.#services = services;
    this.#who = who;
  }

  /** A network as a row of a list, with the user's own membership but without the other members. */
  entry(stored: StoredNetwork): Network {
    const { code: _, owner, memberships: __, portal_since: _portal, created_at: _since, ...own } = stored;
    const part = partOf(stored, this.#who);
    // False for users without a membership and for those who still wait, so neither gets counts of
    // new posts or properties.
    const belongs = part?.waits_for === null;
    return {
      ...fillNetwork(own),
      member_found: part ? this.member(this.#who, belongs ? 'active' : 'pending') : null,
      user_owner_id: owner.user_id,
      company_name: this.agency(owner.database).name,
      new_posts: belongs ? Number(this.#services.values.get(unseenPlace(this.#who.uid, stored))) || 0 : 0,
      new_properties: belongs ? countNewOffers(this.#services, stored, this.#who.database) : 0,
      total_members: this.#people(stored).length,
    };
  }

  network(stored: StoredNetwork): Network {
    const { owner, memberships } = stored;
    const { uid } = this.#who;
    const entry = this.entry(stored);
    const mayAnswer = owner.user_id === uid;
    // The owner sees all waiting users, others only themselves. Waiting agencies are left out here
    // because `real_estate_members` lists them with their status.
    const waiting = memberships.filter((one) => one.waits_for && !one.all && (mayAnswer || one.user_id === uid));
    // Users of other agencies see no e-mail addresses, and no members of a private network.
    const inside = isAgencyIn(this.#services, stored, this.#who.database);
    const named = inside || !stored.private;
    const people = (named ? this.#people(stored) : []).map((one) => this.member(one));
    // Users who may not see the members of a private network still find their own agency here.
    const agencies = memberships.filter((one) => one.all && (named || one.database === this.#who.database));
    return {
      ...entry,
      members: [
        ...people.map((one) => (inside ? one : { ...one, email: '' })),
        ...waiting.map((one) => this.member({ uid: one.user_id, database: one.database }, 'pending')),
      ],
      real_estate_members: agencies.map(({ database, waits_for }) => ({
        database,
        status: waits_for ? 'pending' : 'active',
      })),
      user_owner_email: profileSeenBy(this.#services, uid, owner.user_id)?.email ?? '',
      total_properties: countOffers(this.#services, stored),
      total_deals: closedTogether(this.#services, stored),
    };
  }

  member({ uid, database }: Who, status: NetworkMember['status'] = 'active'): NetworkMember {
    // A user without a profile still gives a member, with a blank name and e-mail, so a membership
    // that outlives its profile doesn't break the list.
    const { fullname: name = '', email = '', profile_image_url = null, function: work = '' } = this.profile(uid) ?? {};
    return { user_id: uid, database, name, email, profile_image_url, function: work, status };
  }

  /** An invitation shows the network's owner, a request the user who wants to join. */
  invitation(
    { database: network_database, name: network_name, profile_image_url: network_image_url, owner }: StoredNetwork,
    waiting: StoredMembership,
  ): NetworkInvitation {
    const { user_id, database, all, waits_for } = waiting;
    const invited = waits_for === 'member';
    // A request for a whole agency also has a `user_id`, that of the administrator who asked, so
    // there is a person to show in both cases.
    const by = invited ? owner : waiting;
    const { name = '', profile_image_url = null } = this.member({ uid: by.user_id, database: by.database });
    const company_name = this.agency(by.database).name;
    return {
      user_id,
      database,
      network_database,
      network_name,
      network_image_url,
      invited,
      name,
      profile_image_url,
      company_name,
      all,
    };
  }

  profile(uid: string): UserProfile | undefined {
    // The prefix keeps users apart from agencies and from the list of all profiles, which share
    // one memory.
    return this.#once(`user:${uid}`, () => this.#services.documents.get<UserProfile>('usersProfile', uid));
  }

  agency(database: string): Partner {
    return this.#once(`agency:${database}`, () => partnerOf(this.#services, database));
  }

  #people(stored: StoredNetwork): Who[] {
    // `network` needs the people twice, once through `entry` for the total and once for the
    // members, but the profiles are read only once.
    const profiles = this.#once('profiles', () => allProfiles(this.#services));
    return peopleOf(this.#services, stored, profiles);
  }
}
