/*
 * Answers the REST calls about networks of agencies: listing, creating and changing them,
 * inviting, joining, leaving and searching for people. A typical handler loads the stored network
 * named in the path, refuses callers without the needed right, and then reads or writes through
 * the record and membership functions, while NetworkView shapes networks and invitations for the
 * caller. Network records are kept under the shared key EVERYBODY rather than under an agency, so
 * the handlers themselves decide what a caller may see or change. Registration also fills hooks,
 * keyed by the services, through which shared properties, shared deals and advert networks are
 * reached.
 */
import type { AgencyParameters } from '#core/agency/agency-parameters';
import { foldAccents } from '#core/texts/fold-accents';
import type { UserProfile } from '#core/user/user-profile';
import { advertNetworks } from '#local/integrations/advert-records';
import { networkDeals } from '#local/deals/deal-hooks';
import { networkProperties } from '#local/properties/property-hooks';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { LocalArea, Services } from '#local/services';
import { logUser } from '#local/timeline/user-logs';
import type { Network, NetworkInvitationList, NetworkLists, NetworkMemberRow } from '#networks/network';
import { profileSeenBy } from './acquaintance.ts';
import { writeDemoNetworks } from './demo/demo-networks.ts';
import { answer, join, managesNetwork, leave, whoIs } from './memberships.ts';
import {
  allProfiles,
  belongsTo,
  EVERYBODY,
  networkOf,
  networkRecords,
  networksOfAgency,
  partOf,
  peopleOf,
  type StoredNetwork,
  worksIn,
} from './network-records.ts';
import { contentOf, createNetwork } from './network-saving.ts';
import { NetworkView } from './network-view.ts';
import { registerPosts } from './posts.ts';
import { registerProposals } from './proposals.ts';
import { shareDeals } from './shared-deals.ts';
import { shareProperties } from './shared-properties.ts';

/**
 * Sent to callers without admin rights in create, and in change to those from the owner's agency
 * who do not manage the network. Other refusals of rights use a different code.
 */
const NOT_PERMITTED = 'network_not_permitted_create';

/**
 * The body comes from the client, so the network may be missing or incomplete. Both handlers that
 * take it answer 400 when it is missing.
 */
interface Sent {
  network?: Partial<Network>;
}

export const networks: LocalArea = {
  register(services) {
    const { api, db } = services;
    // Looks the network up while a request is handled, so an unknown one ends that request with
    // 404.
    const requested = (call: Call): StoredNetwork => requestedNetwork(services, call);

    api.get('/networks', {}, (call) => listNetworks(services, call));
    api.get('/networks/existing', {}, (call) => {
      const view = new NetworkView(services, whoIs(call));
      return allNetworks(services).map((network) => view.entry(network));
    });
    api.get('/networks/invitations', {}, (call) => listInvitations(services, call));
    api.get('/networks/administrator', {}, (call) => administratorOf(services, call));
    api.get('/networks/users', {}, (call) => findUser(services, call));

    api.post<Sent>('/networks', {}, (call) => create(services, call));
    api.get('/network/:network', {}, (call) => new NetworkView(services, whoIs(call)).network(requested(call)));
    api.post<Sent>('/network/:network', {}, (call) => change(services, call));
    // One route serves the different kinds of answer, and answer tells them apart by kind. The
    // network is loaded inside the transaction, together with the changes that depend on it.
    api.post<{ kind?: string; user_id?: string; database?: string }>('/network/:network/invitation', {}, (call) => {
      const { kind = '', user_id: uid = '', database = '' } = call.body;
      return db.transaction(() => answer(services, call, requested(call), kind, { uid, database }));
    });
    api.post<{ user_id?: string; all?: boolean }>('/network/:network/members', {}, (call) => {
      // Users can only join for themselves: the user_id in the body must be the caller's own, and
      // a missing one is refused too.
      if (call.body.user_id !== call.user.uid) refuse(403, 'notPermitted');
      return db.transaction(() => join(services, call, requested(call), call.body.all === true));
    });
    api.get('/network/:network/members', {}, (call) => findMembers(services, call));
    api.delete('/network/:network/member/:uid', {}, (call) => {
      // Without member_database, or with an empty one, the membership meant is the one at the
      // caller's current agency. Whether the caller may end it is left to leave.
      const about = { uid: call.params['uid'] ?? '', database: call.query['member_database'] || call.database };
      db.transaction(() => leave(services, call, requested(call), about));
      return {};
    });
    api.post('/network/:network/portal', {}, (call) => activatePortal(services, call));

    registerPosts(services);
    registerProposals(services);
    networkProperties.set(services, shareProperties(services));
    networkDeals.set(services, shareDeals(services));
    // Passes on just the name and database of a network, so its memberships and owner stay out of
    // the adverts.
    advertNetworks.set(services, (agency) =>
      networksOfAgency(services, agency).map(({ name, database }) => ({ name, database })),
    );
  },

  demo: writeDemoNetworks,
};

/**
 * Sorted by name. The lists built from this keep that order, because filter, map and flatMap do
 * not reorder.
 */
const allNetworks = (services: Services): StoredNetwork[] => networkRecords(services).all(EVERYBODY, {}, ['name']);

/**
 * Since refuse does not return, callers get a network that exists and need no check of their own.
 */
const requestedNetwork = (services: Services, { params }: Call): StoredNetwork =>
  networkOf(services, params['network'] ?? '') ?? refuse(404, 'Network not found');

function listNetworks(services: Services, call: Call): NetworkLists {
  const { user, database } = call;
  // An empty uid counts as a missing one, so both mean the caller.
  const uid = call.query['uid'] || user.uid;
  const all = allNetworks(services);
  // For another user only their networks are listed, not their pending requests.
  const databases = uid === user.uid ? [database] : (profileSeenBy(services, user.uid, uid)?.databases ?? []);
  const view = new NetworkView(services, whoIs(call));
  // A network is listed once even if several agencies match: a user who belongs to it through
  // agencies A and B gives one entry. For the caller, only the agency of this call counts.
  const active = all.filter((network) => databases.some((one) => belongsTo(network, { uid, database: one })));
  // These are requests that the network has yet to answer. Memberships that wait for the member
  // instead are returned by listInvitations.
  const pending =
    uid === user.uid ? all.filter((network) => partOf(network, { uid, database })?.waits_for === 'network') : [];
  return {
    networks_active: { networks: active.map((network) => view.entry(network)) },
    networks_pending: { networks: pending.map((network) => view.entry(network)) },
  };
}

function listInvitations(services: Services, call: Call): NetworkInvitationList {
  const view = new NetworkView(services, whoIs(call));
  const invitations = allNetworks(services).flatMap((network) =>
    network.memberships
      .filter(({ waits_for, user_id, database }) => {
        // A request to join is shown to those who manage the network, an invitation only to the
        // invited user, and only while working in the agency it was made for.
        if (waits_for === 'network') return managesNetwork(call, network);
        return waits_for === 'member' && user_id === call.user.uid && database === call.database;
      })
      .map((waiting) => view.invitation(network, waiting)),
  );
  return { invitations };
}

function administratorOf({ documents }: Services, { database }: Call): object {
  // If the parameters name no administrator or the profile is missing, the fallbacks keep the
  // destructuring from failing, and absent names and addresses become empty strings.
  const { namespace_administrator: uid = '' } = documents.get<AgencyParameters>('parameters', database) ?? {};
  const { fullname = '', email = '' } = documents.get<UserProfile>('usersProfile', uid) ?? {};
  return { namespace_administrator_name: fullname, namespace_administrator_email: email };
}

/** The user with this e-mail address, once for each other agency that they work in. */
function findUser(services: Services, { query, database: here }: Call): NetworkMemberRow[] {
  const address = query['email']?.trim().toLowerCase();
  // An absent or blank address matches nobody, even a profile whose own address is empty. For a
  // match working in agencies A, B and C, a call from A gives two rows, B and C.
  return allProfiles(services)
    .filter((profile) => address && profile.email.toLowerCase() === address)
    .flatMap((user) =>
      user.databases.filter((one) => one !== here && worksIn(user, one)).map((database) => rowOf(user, database)),
    );
}

function log(services: Services, { database, user }: Call, action: string, title: string): void {
  logUser(services, database, user.uid, { log_type: 'network', action, details: { title } });
}

function create(services: Services, call: Call<Sent>): Network {
  if (!call.agency.admin) refuse(403, NOT_PERMITTED);
  // The missing body is refused while the arguments are evaluated, so nothing has been created or
  // logged by then.
  const stored = createNetwork(services, call, call.body.network ?? refuse(400, 'Invalid request'));
  log(services, call, 'create', stored.name);
  return new NetworkView(services, whoIs(call)).network(stored);
}

function change(services: Services, call: Call<Sent>): object {
  const network = requestedNetwork(services, call);
  // Rights are checked before the sent content is looked at, since contentOf also receives the
  // stored network to work from.
  if (!managesNetwork(call, network))
    refuse(403, network.owner.database === call.database ? NOT_PERMITTED : 'notPermitted');
  const content = contentOf(services, call.body.network ?? refuse(400, 'Invalid request'), network);
  networkRecords(services).update(EVERYBODY, network.db_id, content);
  // Logs the name after the change, so a renamed network appears under its new name.
  log(services, call, 'update', content.name);
  return {};
}

function findMembers(services: Services, call: Call): NetworkMemberRow[] {
  const network = requestedNetwork(services, call);
  // Only members may search, because the rows reveal names, functions and pictures of people from
  // other agencies.
  if (!belongsTo(network, whoIs(call))) refuse(403, 'User is no member of the network');
  const text = foldAccents(call.query['search_text'] ?? '');
  return peopleOf(services, network).flatMap(({ uid, database }) => {
    // People whose profile is gone are skipped. Names are folded like the search text, so accents
    // make no difference on either side.
    const user = services.documents.get<UserProfile>('usersProfile', uid);
    return user && (foldAccents(user.fullname).includes(text) || user.email.includes(text))
      ? [rowOf(user, database)]
      : [];
  });
}

function activatePortal(services: Services, call: Call): object {
  const network = requestedNetwork(services, call);
  // Stricter than change: managing the network is not enough, the caller must be the owning user.
  if (network.owner.user_id !== call.user.uid) refuse(403, 'notPermitted');
  // Simulated: an outside service would set up the portal and charge for it.
  const portal_since = network.portal_since ?? new Date().toISOString();
  // Repeating the call keeps the first time: activated at 10:00 and called again at 11:00, the
  // record still says 10:00.
  networkRecords(services).update(EVERYBODY, network.db_id, { portal_since });
  return { simulated: true };
}

/**
 * The agency is passed separately because one profile can list several, and each row stands for
 * the user in one of them.
 */
function rowOf(
  { uid, fullname, function: work = '', profile_image_url: picture }: UserProfile,
  database: string,
): NetworkMemberRow {
  return { db_id: uid, database, fullname, function: work, profile_image_url: picture ?? null };
}
