import { escapeHtml } from '#core/markup/escape-html';
import { notify } from '#local/notifications/notifications';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import type { NetworkMembershipChange } from '#networks/network';
import {
  EVERYBODY,
  isPartOf,
  type StoredMembership,
  networkRecords,
  partOf,
  peopleOf,
  type StoredNetwork,
  unseenPlace,
  type Who,
} from './network-records.ts';
import { NetworkView } from './network-view.ts';

type Caller = Pick<Call, 'user' | 'agency' | 'database'>;

export const whoIs = ({ user, database }: Pick<Call, 'user' | 'database'>): Who => ({ uid: user.uid, database });

/** A network is managed by its owner and by the administrators of the owner's agency. */
export function managesNetwork({ user, agency, database }: Caller, { owner }: StoredNetwork): boolean {
  return owner.user_id === user.uid || (agency.admin && owner.database === database);
}

export function newMembership(
  given: Partial<StoredMembership> & Pick<StoredMembership, 'user_id' | 'database'>,
  since = new Date().toISOString(),
): StoredMembership {
  return { all: false, waits_for: null, without: [], since, ...given };
}

/** Adds the user to a network, or for an administrator the whole agency. Private networks have to accept first. */
export function join(services: Services, call: Caller, network: StoredNetwork, all: boolean): NetworkMembershipChange {
  if (all && !call.agency.admin) refuse(403, 'notPermitted');
  const who = whoIs(call);
  const known = partOf(network, who);
  if (known && (known.all || !all)) {
    // A user who was invited accepts the invitation by joining.
    return known.waits_for === 'member' ? accept(services, network, known) : changeOf(services, known);
  }
  const agreed = !network.private || known?.waits_for === null || managesNetwork(call, network);
  const part = newMembership({ user_id: who.uid, database: who.database, all, waits_for: agreed ? null : 'network' });
  const others = network.memberships.filter((one) => one !== known && !isReplaced(one, part));
  save(services, network, [...others, part]);
  if (part.waits_for) tell(services, network.owner, 'network_join_requested', `${call.user.fullname}: ${network.name}`);
  return changeOf(services, part);
}

/**
 * An agency has only one membership for all its users. While a new one waits for an answer, the old one stays valid.
 */
const isReplaced = (one: StoredMembership, by: StoredMembership): boolean =>
  one !== by && one.all && by.all && !by.waits_for && one.database === by.database;

/** Answers an invitation or a request to join, or withdraws the user's own request. */
export function answer(
  services: Services,
  call: Caller,
  network: StoredNetwork,
  kind: string,
  about: Who,
): NetworkMembershipChange {
  const part =
    network.memberships.find((one) => one.waits_for && one.user_id === about.uid && one.database === about.database) ??
    refuse(404, 'Invitation not found');
  const isOwn = about.database === call.database && (about.uid === call.user.uid || call.agency.admin);
  const keeps = managesNetwork(call, network);
  const decides = part.waits_for === 'network' ? keeps : isOwn;
  if (kind === 'accept') return decides ? accept(services, network, part) : refuse(403, 'notPermitted');
  if (kind !== 'cancel') refuse(400, 'Invalid request');
  if (!keeps && !isOwn) refuse(403, 'notPermitted');
  save(
    services,
    network,
    network.memberships.filter((one) => one !== part),
  );
  return changeOf(services, part);
}

function accept(services: Services, network: StoredNetwork, part: StoredMembership): NetworkMembershipChange {
  const accepted: StoredMembership = { ...part, waits_for: null, since: new Date().toISOString() };
  save(
    services,
    network,
    network.memberships.flatMap((one) => (one === part ? accepted : isReplaced(one, accepted) ? [] : one)),
  );
  return changeOf(services, accepted);
}

/**
 * Ends a user's membership. If the administrator who added the whole agency leaves, the agency leaves too. Otherwise
 * only that user leaves. The network keeps its owner, who may join again, even if it has no members left.
 */
export function leave(services: Services, call: Caller, network: StoredNetwork, about: Who): void {
  const isOwn = about.database === call.database && (about.uid === call.user.uid || call.agency.admin);
  if (!isOwn && !managesNetwork(call, network)) refuse(403, 'notPermitted');
  if (!partOf(network, about)) refuse(404, 'Member not found');
  // The user may have joined alone and also belong to the network through the agency.
  const memberships = network.memberships.flatMap((one) => {
    if (!isPartOf(one, about)) return one;
    const others = { ...one, without: [...one.without, about.uid] };
    const takesOut = one.user_id === about.uid && about.uid === call.user.uid;
    return one.all && !takesOut && peopleOf(services, { memberships: [others] }).length ? others : [];
  });
  save(services, network, memberships);
}

/** Stores the memberships, and resets the counts of unseen posts of users who are no longer members. */
function save(services: Services, network: StoredNetwork, memberships: StoredMembership[]): void {
  const after = networkRecords(services).update(EVERYBODY, network.db_id, { memberships })!;
  const people = new Set(peopleOf(services, after).map(({ uid }) => uid));
  for (const { uid } of peopleOf(services, network))
    if (!people.has(uid)) services.values.set(unseenPlace(uid, network), null);
}

function changeOf(
  services: Services,
  { user_id: uid, database, all, waits_for }: StoredMembership,
): NetworkMembershipChange {
  const status = waits_for ? 'pending' : 'active';
  const who = { uid, database };
  return all ? { real_estate: { database, status } } : { member: new NetworkView(services, who).member(who, status) };
}

export function tell(
  services: Services,
  { user_id, database }: Pick<StoredMembership, 'user_id' | 'database'>,
  title: string,
  text: string,
): void {
  notify(services, database, user_id, { type: 'system', title, description: escapeHtml(text) });
}
