import type { UserProfile } from '#core/user/user-profile';
import { foldAccents } from '#core/texts/fold-accents';
import { demoPeople } from '#local/demo/people';
import { refuse } from '#local/refusal';
import { refuseField } from '#local/rest/shapes';
import type { LocalArea } from '#local/services';
import { logUser, type StoredLog } from '#local/timeline/user-logs';
import { writeDemoUsers } from './demo/demo-users.ts';
import { registerHandOver } from './hand-over.ts';
import { registerInvitations } from './invitations.ts';
import { registerSignup } from './signup.ts';
import { registerTeams } from './teams.ts';
import { accountIn, changeAccount, createUser, memberOf, requireNotOwner, selfOrAdmin } from './user-records.ts';
import { registerUserRules } from './user-rules.ts';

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

type Entry = UserProfile & { db_id: string; active: boolean; admin: boolean };

export const users: LocalArea = {
  register(services) {
    const { api, documents, accounts } = services;
    registerUserRules(services);
    registerTeams(services);
    registerInvitations(services);
    registerHandOver(services);
    registerSignup(services);

    const entryOf = (profile: UserProfile, database: string): Entry[] => {
      const agency = accountIn(profile, database);
      return agency ? [{ ...profile, db_id: profile.uid, active: agency.active, admin: agency.admin }] : [];
    };

    api.get('/users', {}, ({ database, query }) => {
      const text = foldAccents(query['search_text'] ?? '');
      const fits = ({ fullname, email }: Entry): boolean =>
        foldAccents(fullname).includes(text) || email.includes(text);
      const found = documents
        .find<UserProfile>('usersProfile')
        .flatMap(({ data }) => entryOf(data, database).filter(fits));
      // A guest is nobody to work with, but administrators see who has access.
      return query['all_users'] === 'true'
        ? { users: found }
        : found.filter((user) => user.active && !accountIn(user, database)!.temp_access);
    });
    api.get('/user/:uid', {}, (call) => entryOf(memberOf(services, call), call.database)[0]);
    api.post<{ user?: Partial<Entry> }>('/user/:uid', {}, (call) => {
      selfOrAdmin(call);
      const profile = memberOf(services, call);
      const { user = {} } = call.body;
      if (user.fullname?.trim() === '') refuseField('user.fullname');
      documents.update(
        'usersProfile',
        profile.uid,
        Object.fromEntries(Object.entries(user).filter(([field]) => PROFILE_FIELDS.includes(field))),
      );
      if (call.query['set-admin-or-active'] === 'true') {
        if (!call.agency.admin) refuse(403, 'User has no permission');
        requireNotOwner(services, call.database, profile.uid);
        const { active, admin } = user;
        changeAccount(services, profile, call.database, {
          ...(typeof active === 'boolean' && { active }),
          ...(typeof admin === 'boolean' && { admin }),
        });
      }
      return { uid: profile.uid };
    });

    api.get('/user-profile', {}, ({ user, database }) => ({ ...user, database }));
    api.post<StoredLog>('/user-logs', {}, ({ user, database, body }) => {
      const { log_type, action, device, system } = body;
      logUser(services, database, user.uid, { log_type, action, ...(device && { device }), ...(system && { system }) });
      return {};
    });

    const email = (query: Record<string, string>): string => (query['email'] ?? '').trim();
    api.public('GET', '/user/emailvalid', ({ query }) => ({ valid: /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email(query)) }));
    api.public('GET', '/user/emailvalid/exists', ({ query }) => ({ exists: !!accounts.byEmail(email(query)) }));
    // The identity service has already signed the person in; this tells the REST service of it.
    api.post('/login', {}, ({ user }) => ({ uid: user.uid }));
  },

  demo(services, agency) {
    for (const person of demoPeople)
      if (person.profile.databases[0] === agency.database) createUser(services, person.profile, person.rules);
    writeDemoUsers(services, agency.database);
  },
};
