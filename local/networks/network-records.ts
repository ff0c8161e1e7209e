import type { UserProfile } from '#core/user/user-profile';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import type { Network } from '#networks/network';

/** The membership of a user, or of an agency with all its users. */
export interface StoredMembership {
  /** The user who joined; for an agency, the administrator who added it. */
  user_id: string;
  database: string;
  all: boolean;
  /** Who still has to accept: the network a request, or the member an invitation. */
  waits_for: 'network' | 'member' | null;
  /** Users of the agency who have left or were removed. The administrator who added the agency may be among them. */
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
  /** The network's key towards clients, used like an agency's. No agency has the same key. */
  database: string;
  owner: { user_id: string; database: string };
  memberships: StoredMembership[];
  /** When the public web site was activated; null before. */
  portal_since: string | null;
  created_at: string;
}

/** Networks are stored under this name, because they belong to no single agency. */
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

/** A user in one of their agencies. */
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

/** The user's own membership, or the agency's. An accepted one is preferred to one that waits. */
export function partOf({ memberships }: Pick<StoredNetwork, 'memberships'>, who: Who): StoredMembership | undefined {
  const parts = memberships.filter((one) => isPartOf(one, who));
  return parts.find((one) => !one.waits_for) ?? parts[0];
}

export function belongsTo(network: Pick<StoredNetwork, 'memberships'>, who: Who): boolean {
  return partOf(network, who)?.waits_for === null;
}

/** The networks with this agency as a member. All its users may read what partners share, and propose partnerships. */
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

/** The partners of an agency in each network. `from` is the key of a network or of a partner agency. */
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

/** All members of a network, each with one agency through which they belong to it. */
export function peopleOf(
  { documents }: Pick<Services, 'documents'>,
  { memberships }: Pick<StoredNetwork, 'memberships'>,
  profiles = allProfiles({ documents }),
): Who[] {
  const byUid = new Map(profiles.map((user) => [user.uid, user]));
  const people = new Map<string, Who>();
  for (const { user_id, database, all, without } of memberships.filter((one) => !one.waits_for))
    for (const user of all ? profiles : [byUid.get(user_id)])
      // Users who no longer work in the agency are no longer members.
      if (user && worksIn(user, database) && !without.includes(user.uid))
        people.set(user.uid, people.get(user.uid) ?? { uid: user.uid, database });
  return [...people.values()];
}

/** Not true for users who haven't accepted their invitation to the agency. */
export function worksIn({ databases_config, status }: UserProfile, database: string): boolean {
  return status !== 'pending' && databases_config.some((agency) => agency.database === database && agency.active);
}

/** The live value that counts a user's unseen posts in a network. */
export function unseenPlace(uid: string, { db_id }: Pick<StoredNetwork, 'db_id'>): string {
  return `network_posts/${uid}/${db_id}`;
}
