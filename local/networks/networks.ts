import type { AgencyParameters } from '#core/agency/agency-parameters';
import { foldAccents } from '#core/texts/fold-accents';
import type { UserProfile } from '#core/user/user-profile';
import { advertNetworks } from '#local/integrations/advert-records';
import { networkDeals } from '#local/deals/deal-hooks';
import { networkProperties } from '#local/properties/property-hooks';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { LocalArea } from '#local/services';
import { logUser } from '#local/timeline/user-logs';
import type { Network, NetworkInvitationList, NetworkLists, NetworkMemberRow } from '#networks/network';
import { profileSeenBy } from './acquaintance.ts';
import { writeDemoNetworks } from './demo/demo-networks.ts';
import { answer, join, keepsNetwork, leave, whoIs } from './memberships.ts';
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

const NOT_PERMITTED = 'network_not_permitted_create';

export const networks: LocalArea = {
  register(services) {
    const { api, documents } = services;
    const records = networkRecords(services);
    const found = ({ params }: Pick<Call, 'params'>): StoredNetwork =>
      networkOf(services, params['network'] ?? '') ?? refuse(404, 'Network not found');

    api.get('/networks', {}, (call): NetworkLists => {
      const { user, database } = call;
      const uid = call.query['uid'] || user.uid;
      const all = records.all(EVERYBODY, {}, ['name']);
      // For another user only their networks are listed, not their pending requests.
      const databases = uid === user.uid ? [database] : (profileSeenBy(services, user.uid, uid)?.databases ?? []);
      const view = new NetworkView(services, whoIs(call));
      const active = all.filter((network) => databases.some((one) => belongsTo(network, { uid, database: one })));
      const pending =
        uid === user.uid ? all.filter((network) => partOf(network, { uid, database })?.waits_for === 'network') : [];
      return {
        networks_active: { networks: active.map((network) => view.entry(network)) },
        networks_pending: { networks: pending.map((network) => view.entry(network)) },
      };
    });
    api.get('/networks/existing', {}, (call) => {
      const view = new NetworkView(services, whoIs(call));
      return records.all(EVERYBODY, {}, ['name']).map((network) => view.entry(network));
    });
    api.get('/networks/invitations', {}, (call): NetworkInvitationList => {
      const view = new NetworkView(services, whoIs(call));
      const invitations = records.all(EVERYBODY, {}, ['name']).flatMap((network) =>
        network.memberships
          .filter(({ waits_for, user_id, database }) => {
            if (waits_for === 'network') return keepsNetwork(call, network);
            return waits_for === 'member' && user_id === call.user.uid && database === call.database;
          })
          .map((waiting) => view.invitation(network, waiting)),
      );
      return { invitations };
    });
    api.get('/networks/administrator', {}, ({ database }) => {
      const { namespace_administrator: uid = '' } = documents.get<AgencyParameters>('parameters', database) ?? {};
      const { fullname = '', email = '' } = documents.get<UserProfile>('usersProfile', uid) ?? {};
      return { namespace_administrator_name: fullname, namespace_administrator_email: email };
    });
    api.get('/networks/users', {}, ({ query }) => {
      const user = allProfiles(services).find(
        (profile) => !!query['email'] && profile.email.toLowerCase() === query['email'].trim().toLowerCase(),
      );
      return user
        ? user.databases.filter((database) => worksIn(user, database)).map((database) => rowOf(user, database))
        : [];
    });

    const log = ({ database, user }: Call, action: string, title: string): void =>
      logUser(services, database, user.uid, { log_type: 'network', action, details: { title } });
    api.post<{ network?: Partial<Network> }>('/networks', {}, (call) => {
      if (!call.agency.admin) refuse(403, NOT_PERMITTED);
      const stored = createNetwork(services, call, call.body.network ?? refuse(400, 'Invalid request'));
      log(call, 'create', stored.name);
      return new NetworkView(services, whoIs(call)).network(stored);
    });
    api.get('/network/:network', {}, (call) => new NetworkView(services, whoIs(call)).network(found(call)));
    api.post<{ network?: Partial<Network> }>('/network/:network', {}, (call) => {
      const network = found(call);
      if (!keepsNetwork(call, network))
        refuse(403, network.owner.database === call.database ? NOT_PERMITTED : 'notPermitted');
      const content = contentOf(services, call.body.network ?? refuse(400, 'Invalid request'), network);
      records.update(EVERYBODY, network.db_id, content);
      log(call, 'update', content.name);
      return {};
    });
    api.post<{ kind?: string; user_id?: string; database?: string }>('/network/:network/invitation', {}, (call) => {
      const { kind = '', user_id: uid = '', database = '' } = call.body;
      return services.db.transaction(() => answer(services, call, found(call), kind, { uid, database }));
    });
    api.post<{ user_id?: string; all?: boolean }>('/network/:network/members', {}, (call) => {
      if (call.body.user_id !== call.user.uid) refuse(403, 'notPermitted');
      return services.db.transaction(() => join(services, call, found(call), call.body.all === true));
    });
    api.get('/network/:network/members', {}, (call): NetworkMemberRow[] => {
      const network = found(call);
      if (!belongsTo(network, whoIs(call))) refuse(403, 'User is no member of the network');
      const text = foldAccents(call.query['search_text'] ?? '');
      return peopleOf(services, network).flatMap(({ uid, database }) => {
        const user = documents.get<UserProfile>('usersProfile', uid);
        return user && (foldAccents(user.fullname).includes(text) || user.email.includes(text))
          ? [rowOf(user, database)]
          : [];
      });
    });
    api.delete('/network/:network/member/:uid', {}, (call) => {
      const about = { uid: call.params['uid'] ?? '', database: call.query['member_database'] || call.database };
      services.db.transaction(() => leave(services, call, found(call), about));
      return {};
    });
    api.post('/network/:network/portal', {}, (call) => {
      const network = found(call);
      if (network.owner.user_id !== call.user.uid) refuse(403, 'notPermitted');
      // Simulated: an outside service would set up the portal and charge for it.
      records.update(EVERYBODY, network.db_id, { portal_since: network.portal_since ?? new Date().toISOString() });
      return { simulated: true };
    });

    registerPosts(services);
    registerProposals(services);
    networkProperties.set(services, shareProperties(services));
    networkDeals.set(services, shareDeals(services));
    advertNetworks.set(services, (agency) =>
      networksOfAgency(services, agency).map(({ name, database }) => ({ name, database })),
    );
  },

  demo: writeDemoNetworks,
};

function rowOf(
  { uid, fullname, function: work = '', profile_image_url: picture }: UserProfile,
  database: string,
): NetworkMemberRow {
  return { db_id: uid, database, fullname, function: work, profile_image_url: picture ?? null };
}
