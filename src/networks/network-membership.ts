import type { AgencyParameters } from '#core/agency/agency-parameters';
import { readChoice } from '#core/choices/local-choices';
import { currentDatabase } from '#core/choices/shared-choices';
import type { CurrentUser } from '#core/user/user-profile';
import type { Network, NetworkAgencyMember, NetworkMember } from './network';

type Membership = NetworkMember | NetworkAgencyMember;

/** The user's part in a network: the user's own, or for the agency's administrator that of the agency. */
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
