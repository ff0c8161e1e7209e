import { roomIdOf } from '#chat/chat-room';
import type { UserProfile } from '#core/user/user-profile';
import type { Services } from '#local/services';
import { agenciesOf, allProfiles, EVERYBODY, networkRecords, networksOfAgency } from './network-records.ts';
import { proposalRecords } from './proposal-records.ts';

export type Directory = Pick<Services, 'db' | 'documents'>;

/**
 * The parts of a profile that partners see on the user's page and in chats. Papers, birthday, street and settings stay
 * within the agency.
 */
const TOLD_TO_PARTNERS = new Set<string>([
  'uid',
  'email',
  'fullname',
  'firstname',
  'lastname',
  'nickname',
  'function',
  'profile_image_url',
  'about',
  'license',
  'phones',
  'site',
  'social_networks',
  'status',
  'lastView',
] satisfies (keyof UserProfile)[]);

/** The agencies that share a network or a proposal with this one. */
export function partnerAgencies(services: Directory, database: string): string[] {
  const proposals = proposalRecords(services).all(EVERYBODY, {}, [], {
    either: [{ owner: database }, { member: database }],
  });
  const profiles = allProfiles(services);
  return [
    ...networksOfAgency(services, database, profiles).flatMap((network) => agenciesOf(services, network, profiles)),
    ...proposals.flatMap(({ owner, member_database }) => [owner, member_database]),
  ];
}

/**
 * All users see the owners of networks, so that they can write to them before joining. An owner sees who has written, is
 * invited or asks to join.
 */
function metByNetwork(services: Directory, reader: string, { uid, database }: UserProfile): string[] {
  const networks = networkRecords(services).all(EVERYBODY);
  const owned = networks.filter(({ owner }) => owner.user_id === reader);
  const hasWritten = !!services.documents.get('chatUser', roomIdOf({ [reader]: true, [uid]: true }));
  return [
    ...networks.map(({ owner }) => owner),
    ...owned.flatMap(({ memberships }) => memberships.filter((one) => one.waits_for)),
    ...(owned.length && hasWritten ? [{ user_id: uid, database }] : []),
  ].flatMap((one) => (one.user_id === uid ? [one.database] : []));
}

const activeIn = (profile: UserProfile | undefined): string[] =>
  profile?.databases_config.flatMap(({ active, database }) => (active ? [database] : [])) ?? [];

export function isColleague({ documents }: Directory, reader: string, uid: string): boolean {
  const [own, other] = [reader, uid].map((id) => documents.get<UserProfile>('usersProfile', id));
  return reader === uid || activeIn(own).some((database) => other?.databases.includes(database));
}

/**
 * The only rule for who sees whom: colleagues see the whole profile, partners a limited one, others nothing. A user who
 * sees a profile also sees whether its owner is online, and may chat.
 */
export function profileSeenBy(services: Directory, reader: string, uid: string): UserProfile | undefined {
  const profile = services.documents.get<UserProfile>('usersProfile', uid);
  if (!profile || isColleague(services, reader, uid)) return profile;
  const own = activeIn(services.documents.get<UserProfile>('usersProfile', reader));
  const known = own.flatMap((database) => partnerAgencies(services, database));
  if (own.length) known.push(...metByNetwork(services, reader, profile));
  const accounts = profile.databases_config.filter(({ active, database }) => active && known.includes(database));
  if (!accounts[0]) return undefined;
  const { state, country } = profile.address ?? {};
  return {
    ...(Object.fromEntries(Object.entries(profile).filter(([field]) => TOLD_TO_PARTNERS.has(field))) as UserProfile),
    ...(profile.address && { address: { state, country } }),
    database: accounts[0].database,
    databases: accounts.map(({ database }) => database),
    databases_config: accounts.map(({ database, name }) => ({ database, name, active: true, admin: false })),
  };
}
