import type { UserProfile } from '#core/user/user-profile';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import type { Network } from '#networks/network';

/** The part of a user, or of an agency with all its users, in a network. */
export interface StoredMembership {
  /** Who joined; for an agency, who let it join. */
  user_id: string;
  database: string;
  all: boolean;
  /** Who still has to agree: the network to a request, or the member to an invitation. */
  waits_for: 'network' | 'member' | null;
  /** Users of the agency who have left, or were removed. Whoever let it join may be among them. */
  without: string[];
  since: string;
}

type Plain =
  | 'name'
  | 'description'
  | 'email'
  | 'phone'
  | 'social_networks'
  | 'site'
  | 'cities'
  | 'private'
  | 'allow_sync_only_real_estate';

export interface StoredNetwork
  extends Stored, Pick<Network, Plain | 'profile_image_url' | 'rental_updated_days' | 'sale_updated_days'> {
  /** Names the network towards clients, like an agency's data set; no agency's looks like it. */
  database: string;
  owner: { user_id: string; database: string };
  memberships: StoredMembership[];
  /** When the public web site was opened. */
  portal_since: string | null;
  created_at: string;
}

/** Networks belong to no single agency. */
export const EVERYBODY = '*';

export const networkRecords = openOnce<StoredNetwork>({
  name: 'network',
  columns: {
    key: (network) => network.database,
    name: (network) => network.name.toLowerCase(),
    agencies: (network) => network.memberships.map((one) => one.database),
  },
  orders: [['key'], ['name']],
});

type Directory = Pick<Services, 'db' | 'documents'>;

/** Somebody in one of their agencies. */
export interface Who {
  uid: string;
  database: string;
}

export function networkOf(services: Pick<Services, 'db'>, key: string): StoredNetwork | undefined {
  const records = networkRecords(services);
  return records.all(EVERYBODY, { key })[0] ?? (/^\d+$/.test(key) ? records.get(EVERYBODY, key) : undefined);
}

export function isPartOf({ database, user_id, all, waits_for, without }: StoredMembership, who: Who): boolean {
  return database === who.database && !without.includes(who.uid) && (user_id === who.uid || (all && !waits_for));
}

/** The user's own part, or the one that the agency gives its users. What counts already goes first. */
export function partOf({ memberships }: Pick<StoredNetwork, 'memberships'>, who: Who): StoredMembership | undefined {
  const parts = memberships.filter((one) => isPartOf(one, who));
  return parts.find((one) => !one.waits_for) ?? parts[0];
}

export function belongsTo(network: Pick<StoredNetwork, 'memberships'>, who: Who): boolean {
  return partOf(network, who)?.waits_for === null;
}

/** The networks that an agency is in. Partners share with the agency, so that all who work there read and propose. */
export function networksOfAgency(
  services: Directory,
  database: string,
  profiles = allProfiles(services),
): StoredNetwork[] {
  return networkRecords(services)
    .all(EVERYBODY, { agencies: { has: database } }, ['name'])
    .filter((network) => isAgencyIn(services, network, database, profiles));
}

/** The agencies with at least one member who still works there. */
export function agenciesOf(
  services: Directory,
  { memberships }: Pick<StoredNetwork, 'memberships'>,
  profiles = allProfiles(services),
): string[] {
  const inside = memberships.filter(
    (one) =>
      !one.waits_for &&
      profiles.some((user) => worksIn(user, one.database) && isPartOf(one, { uid: user.uid, database: one.database })),
  );
  return [...new Set(inside.map((one) => one.database))];
}

export const isAgencyIn = (
  services: Directory,
  network: Pick<StoredNetwork, 'memberships'>,
  database: string,
  profiles?: UserProfile[],
): boolean => agenciesOf(services, network, profiles).includes(database);

/** Whose records an agency sees, and in which network. "from" names the network, or the partner itself. */
export function partnersIn(
  services: Directory,
  database: string,
  from: string,
): { network: StoredNetwork; agency: string }[] {
  const profiles = allProfiles(services);
  return networksOfAgency(services, database, profiles).flatMap((network) =>
    agenciesOf(services, network, profiles)
      .filter((agency) => agency !== database && [network.database, agency].includes(from))
      .map((agency) => ({ network, agency })),
  );
}

export function allProfiles({ documents }: Pick<Services, 'documents'>): UserProfile[] {
  return documents.find<UserProfile>('usersProfile').map(({ data }) => data);
}

/** Everybody who belongs to a network, each with the agency that they belong to it with. */
export function peopleOf(
  { documents }: Pick<Services, 'documents'>,
  { memberships }: Pick<StoredNetwork, 'memberships'>,
  profiles = allProfiles({ documents }),
): Who[] {
  const byUid = new Map(profiles.map((user) => [user.uid, user]));
  const people = new Map<string, Who>();
  for (const { user_id, database, all, without } of memberships.filter((one) => !one.waits_for))
    for (const user of all ? profiles : [byUid.get(user_id)])
      // Whoever no longer works there is gone from here too.
      if (user && worksIn(user, database) && !without.includes(user.uid))
        people.set(user.uid, people.get(user.uid) ?? { uid: user.uid, database });
  return [...people.values()];
}

export function worksIn({ databases_config }: Pick<UserProfile, 'databases_config'>, database: string): boolean {
  return databases_config.some((agency) => agency.database === database && agency.active);
}

/** Where a user's client counts the posts of a network that they haven't seen. */
export function unseenPlace(uid: string, { db_id }: Pick<StoredNetwork, 'db_id'>): string {
  return `network_posts/${uid}/${db_id}`;
}
