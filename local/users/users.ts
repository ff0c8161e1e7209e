/*
 * Registers the local routes for the members of an agency and creates its demo users. The routes
 * share `entryOf`, which joins a person's profile with their account in one database, so that
 * rights are read per agency. A change of a member runs in a fixed order: permission checks, then
 * the account, then the profile, then a new lookup for the answer.
 */
import type { UserProfile } from '#core/user/user-profile';
import { foldAccents } from '#core/texts/fold-accents';
import { contactRecords } from '#local/contacts/contact-records';
import { demoPeople } from '#local/demo/people';
import { refuse } from '#local/refusal';
import type { LocalArea } from '#local/services';
import { logUser, type StoredLog } from '#local/timeline/user-logs';
import type { PasswordChange } from '#users/password-change';
import { isAddressTaken, restoreAddress } from './addresses.ts';
import { writeDemoUsers } from './demo/demo-users.ts';
import { registerHandOver } from './hand-over.ts';
import { registerInvitations } from './invitations.ts';
import { changeProfile } from './profiles.ts';
import { registerSignup } from './signup.ts';
import { registerTeams } from './teams.ts';
import { accountIn, changeAccount, createUser, memberOf, requireNotOwner, selfOrAdmin } from './user-records.ts';
import { registerUserRules } from './user-rules.ts';

type Entry = UserProfile & { db_id: string; active: boolean; admin: boolean };

export const users: LocalArea = {
  register(services) {
    const { api, documents } = services;
    registerUserRules(services);
    registerTeams(services);
    registerInvitations(services);
    registerHandOver(services);
    registerSignup(services);

    // Gives a list of one entry or none. `flatMap` thus drops people without an account in this
    // database, and `[0]` gives undefined for them. `active` and `admin` come from the account, so
    // one person can be active in one agency and inactive in another.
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
      // Records can't be assigned to guests, but administrators see everyone who has access.
      if (query['all_users'] === 'true') return { users: found };
      // The query is tested first, so contacts are counted only if `with_contacts` is 'true'.
      const hasContacts = ({ uid }: Entry): boolean =>
        query['with_contacts'] === 'true' && contactRecords(services).count(database, { manager: uid }) > 0;
      // The `!` holds because `entryOf` kept only people with an account in this database. An
      // inactive user who manages two contacts is listed with `with_contacts=true` and left out
      // otherwise.
      return found.filter((user) => (user.active && !accountIn(user, database)!.temp_access) || hasContacts(user));
    });
    api.get('/user/:uid', {}, (call) => entryOf(memberOf(services, call), call.database)[0]);
    api.post<{ user?: Partial<Entry>; user_password?: PasswordChange }>('/user/:uid', {}, (call) => {
      selfOrAdmin(call);
      const profile = memberOf(services, call);
      const { user = {}, user_password } = call.body;
      // Without this flag the account stays as it is, whatever `active` and `admin` the body
      // holds. With it, `selfOrAdmin` isn't enough: the caller must be an administrator.
      if (call.query['set-admin-or-active'] === 'true') {
        if (!call.agency.admin) refuse(403, 'notPermitted');
        requireNotOwner(services, call.database, profile.uid);
        const { active, admin } = user;
        if (active === true) restoreAddress(services, profile, 'userIsElsewhere');
        // Copies only real booleans. `{ active: false, admin: 'yes' }` becomes `{ active: false
        // }`, with no `admin` key at all.
        changeAccount(services, profile, call.database, {
          ...(typeof active === 'boolean' && { active }),
          ...(typeof admin === 'boolean' && { admin }),
        });
      }
      changeProfile(services, call, profile, user, user_password);
      return entryOf(memberOf(services, call), call.database)[0];
    });

    api.get('/user-profile', {}, ({ user, database }) => ({ ...user, database }));
    api.post<StoredLog>('/user-logs', {}, ({ user, database, body }) => {
      const { log_type, action, device, system } = body;
      // User and database come from the call, not from the body, and other body fields don't reach
      // the log.
      logUser(services, database, user.uid, { log_type, action, ...(device && { device }), ...(system && { system }) });
      return {};
    });

    const email = (query: Record<string, string>): string => (query['email'] ?? '').trim();
    api.public('GET', '/user/emailvalid', ({ query }) => ({ valid: /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email(query)) }));
    api.public('GET', '/user/emailvalid/exists', ({ query }) => ({
      exists: isAddressTaken(services, email(query)),
    }));
    // Nothing to do: the identity service has already signed the user in.
    api.post('/login', {}, ({ user }) => ({ uid: user.uid }));
  },

  demo(services, agency) {
    // Someone with several databases is created only for the first one, not once per agency.
    for (const person of demoPeople)
      if (person.profile.databases[0] === agency.database) createUser(services, person.profile, person.rules);
    writeDemoUsers(services, agency.database);
  },
};
