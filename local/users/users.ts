import type { AgencyAccount, CurrentUser, UserProfile } from '#core/user/user-profile';
import type { UserRules } from '#core/user/user-rules';
import type { UserTeam } from '#core/user/user-team';
import { demoPeople } from '#local/demo/people';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { LocalArea, Services } from '#local/services';
import { Collection, type Stored } from '#local/store/collection';
import { rulePresets } from './rule-presets.ts';

interface UserLog extends Stored {
  uid: string;
  log_type: string;
  action: string;
  device?: string;
  system?: string;
  created_at: string;
}

type Team = UserTeam & Stored & { created_at: string };

/** What a user may change on a profile; agencies and rights have roads of their own. */
const PROFILE_FIELDS = [
  'fullname',
  'firstname',
  'lastname',
  'nickname',
  'function',
  'gender',
  'birthday',
  'profession',
  'phones',
  'profile_image_url',
  'about',
  'license',
  'site',
  'social_networks',
  'address',
  'cpf',
  'regional_settings',
  'mail_config',
];

export const users: LocalArea = {
  register(services) {
    const { api, db, documents, accounts } = services;
    const logs = new Collection<UserLog>(db, { name: 'user_log', columns: { uid: (log) => log.uid }, orders: [['uid']] });
    const teams = new Collection<Team>(db, { name: 'user_team', columns: { name: (team) => team.name.toLowerCase() }, orders: [['name']] });

    const entryOf = (profile: UserProfile, database: string): object | undefined => {
      const agency = accountIn(profile, database);
      return agency && { ...profile, db_id: profile.uid, active: agency.active, admin: agency.admin };
    };
    const member = (call: Call): UserProfile => {
      const profile = documents.get<UserProfile>('usersProfile', call.params['uid'] ?? '');
      return profile && accountIn(profile, call.database) ? profile : refuse(404, 'user_not_found');
    };
    const rulesPlace = (call: Call): string => `${call.database}:${member(call).uid}`;
    const selfOrAdmin = (call: Call): void => {
      if (call.params['uid'] !== call.user.uid && !call.agency.admin) refuse(403, 'User has no permission');
    };

    api.get('/users', {}, ({ database, query }) => {
      const everyone = documents.find<UserProfile>('usersProfile').flatMap(({ data }) => entryOf(data, database) ?? []) as (UserProfile & {
        active: boolean;
      })[];
      const text = (query['search_text'] ?? '').toLowerCase();
      const found = everyone.filter((user) => !text || user.fullname.toLowerCase().includes(text) || user.email.includes(text));
      return query['all_users'] === 'true' ? { users: found } : found.filter((user) => user.active);
    });
    api.get('/user/:uid', {}, (call) => entryOf(member(call), call.database));
    api.post<{ user: Record<string, unknown> }>('/user/:uid', {}, (call) => {
      selfOrAdmin(call as unknown as Call);
      const profile = member(call as unknown as Call);
      const { user = {} } = call.body;
      const changes: Record<string, unknown> = Object.fromEntries(PROFILE_FIELDS.filter((field) => field in user).map((field) => [field, user[field]]));
      if (call.query['set-admin-or-active'] === 'true') {
        if (!call.agency.admin) refuse(403, 'User has no permission');
        changes['databases_config'] = profile.databases_config.map((agency) =>
          agency.database === call.database ? { ...agency, active: user['active'] === true, admin: user['admin'] === true } : agency,
        );
      }
      documents.update('usersProfile', profile.uid, changes);
      return { uid: profile.uid };
    });
    api.post<{ user: Partial<UserProfile> & { password?: string; rules?: UserRules } }>('/users', { admin: true }, (call) => {
      const { email = '', fullname = '', password = '', rules } = call.body.user ?? {};
      const known = accounts.byEmail(email);
      const profile = known && documents.get<UserProfile>('usersProfile', known.uid);
      if (profile && accountIn(profile, call.database)) refuse(409, 'user_linked_in_database');
      if (profile) refuse(409, 'user_linked_another_database');
      if (!email.includes('@') || !fullname || password.length < 6) refuse(400, 'Invalid user');
      const account = accounts.create(email, password);
      const { name, account_type } = call.agency;
      createUser(
        services,
        {
          ...call.body.user,
          uid: account.uid,
          email: account.email,
          fullname,
          database: call.database,
          databases: [call.database],
          databases_config: [{ database: call.database, name, active: true, admin: false, ...(account_type && { account_type }) }],
        },
        { [call.database]: rules ?? rulePresets['broker']! },
      );
      return { uid: account.uid };
    });

    api.get('/rules', {}, () => rulePresets);
    api.get('/user/:uid/rules', {}, (call) => {
      selfOrAdmin(call);
      return { ...documents.get<UserRules>('rules', rulesPlace(call)), admin: accountIn(member(call), call.database)!.admin };
    });
    api.post<{ rules: UserRules }>('/user/:uid/rules', { admin: true }, (call) => {
      documents.set('rules', rulesPlace(call as unknown as Call), call.body.rules ?? refuse(400, 'Invalid rules'));
      return {};
    });

    api.get('/user-profile', {}, ({ user, database }) => ({ ...user, database }));
    api.post('/user-logs', {}, ({ user, database, body }) => {
      const { log_type, action, device, system } = body as unknown as UserLog;
      logs.insert(database, { uid: user.uid, log_type, action, ...(device && { device }), ...(system && { system }), created_at: new Date().toISOString() });
      return {};
    });

    api.get('/user-teams', {}, ({ database }) => teams.all(database, {}, ['name']).map((team) => ({ ...team, db_id: String(team.db_id) })));
    api.post<UserTeam>('/user-teams', { admin: true }, ({ database, body }) => {
      const members = body.users.filter((user) => user.action !== 'DELETE').map(({ action: _, ...user }) => user);
      const team = { name: body.name, users: members };
      const stored = body.db_id
        ? (teams.update(database, body.db_id, team) ?? refuse(404, 'Not found'))
        : teams.insert(database, { ...team, created_at: new Date().toISOString() } as Team);
      return { db_id: String(stored.db_id) };
    });
    api.delete('/user-team/:id', { admin: true }, ({ database, params }) => {
      if (!teams.remove(database, params['id']!)) refuse(404, 'Not found');
      return {};
    });

    const email = (query: Record<string, string>): string => (query['email'] ?? '').trim();
    api.public('GET', '/user/emailvalid', ({ query }) => ({ valid: /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email(query)) }));
    api.public('GET', '/user/emailvalid/exists', ({ query }) => (accounts.byEmail(email(query)) ? { exists: true } : refuse(404, 'user_not_found')));
    // The identity service has already signed the person in; this tells the REST service of it.
    api.post('/login', {}, ({ user }) => ({ uid: user.uid }));
  },

  demo(services, agency) {
    for (const person of demoPeople) {
      if (person.profile.databases[0] !== agency.database) continue;
      createUser(services, person.profile, person.rules);
    }
  },
};

function accountIn(profile: UserProfile, database: string): AgencyAccount | undefined {
  return profile.databases_config.find((agency) => agency.database === database);
}

/** Writes a new user's record, profile and rules. The sign-in itself must exist already. */
export function createUser({ documents }: Services, profile: UserProfile, rules: Record<string, UserRules>): void {
  const created_at = new Date().toISOString();
  documents.set('users', profile.uid, { uid: profile.uid, created_at } satisfies Omit<CurrentUser, 'profile'> & { created_at: string });
  documents.set('usersProfile', profile.uid, { created_at, ...profile });
  for (const [database, own] of Object.entries(rules)) documents.set('rules', `${database}:${profile.uid}`, own);
}
