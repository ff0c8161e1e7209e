import type { AgencyParameters } from '#core/agency/agency-parameters';
import { readChoice } from '#core/choices/local-choices';
import { currentDatabase } from '#core/choices/shared-choices';
import { getCurrentDatabase } from '#core/user/current-agency';
import type { CurrentUser, UserProfile } from '#core/user/user-profile';
import type { Network, NetworkAgencyMember, NetworkMember, NetworkMembershipChange } from './network';

export type Membership = NetworkMember | NetworkAgencyMember;

/** The user's own membership or, for an administrator, that of the agency. */
export function findNetworkMember(
  current: Membership | null | undefined,
  network: Pick<Network, 'member_found' | 'members' | 'real_estate_members'>,
  user: Pick<CurrentUser, 'uid' | 'profile'>,
  parameters: Pick<AgencyParameters, 'namespace_administrator'>,
): Membership | undefined {
  if (network.member_found?.user_id === user.uid) return network.member_found;
  if (current) return current;
  const database = readChoice(currentDatabase) || user.profile.database;
  const member = network.members.find((one) => one.user_id === user.uid && one.database === database);
  if (member || user.uid !== parameters.namespace_administrator) return member;
  return network.real_estate_members.find((agency) => agency.database === database);
}

export const isParticipant = (part: Membership | null | undefined): boolean => !!part && part.status !== 'pending';

/** The network after the user or their agency has joined it or asked to join. */
export function withMembership(network: Network, change: Partial<NetworkMembershipChange>, uid: string): Network {
  const { member, real_estate } = change;
  const part = member ?? real_estate;
  if (!part) return network;
  const { members, real_estate_members } = withoutMembership(network, uid, part.database);
  return {
    ...network,
    members: member ? [...members, member] : members,
    real_estate_members: real_estate ? [...real_estate_members, real_estate] : real_estate_members,
    member_found: { ...part, user_id: uid },
  };
}

/** The network after the user has withdrawn a request. */
export function withoutMembership(network: Network, uid: string, database: string): Network {
  return {
    ...network,
    members: network.members.filter((one) => one.user_id !== uid || one.database !== database),
    real_estate_members: network.real_estate_members.filter((one) => one.database !== database),
    member_found: null,
  };
}

/** A network is managed by its owner and by the administrators of the owner's agency. */
export function managesNetwork({ user_owner_id, members }: Network, profile: UserProfile, isAdmin: boolean): boolean {
  const owner = members.find(({ user_id }) => user_id === user_owner_id);
  return user_owner_id === profile.uid || (isAdmin && owner?.database === getCurrentDatabase(profile));
}

/** The unseen posts of one network. */
export interface NetworkPostCount {
  /** The network's `db_id` as text. */
  id: string;
  newPosts: number;
}

/** Replaces the count of one network in the list, and returns the total of all. */
export function countNetworkNewPosts(list: NetworkPostCount[], id: string, newPosts: number): number {
  const at = list.findIndex((one) => one.id === id);
  list.splice(at < 0 ? list.length : at, 1, { id, newPosts });
  return list.reduce((sum, one) => sum + one.newPosts, 0);
}
