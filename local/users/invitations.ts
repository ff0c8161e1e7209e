import { randomBytes } from 'node:crypto';
import type { UserProfile } from '#core/user/user-profile';
import type { UserRules } from '#core/user/user-rules';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { agencyLanguage } from '#local/settings/parameters';
import { freeAddress, restoreAddress } from './addresses.ts';
import { handOver } from './hand-over.ts';
import { rulePresets } from './rule-presets.ts';
import { accountIn, createUser, memberOf, requireNotOwner, usualNickname } from './user-records.ts';

/** Clients send the profile's fields either directly or in `profile`. */
interface NewUser extends Partial<Omit<UserProfile, 'databases' | 'databases_config'>> {
  profile?: Partial<UserProfile>;
  password?: string;
  rules?: UserRules;
  permissions?: UserRules;
  /** The rotations that give the new user leads. */
  deals_rotations_ids?: (string | number)[];
}

/** In seconds. A week, because the invited person may be away. */
const INVITATION_LIFE = 7 * 24 * 3600;

interface Letter {
  subject: string;
  text: string;
}

const inPortuguese = (agency: string): Letter => ({
  subject: `${agency} convida você para o Kavori`,
  text: 'Crie a sua senha no endereço abaixo para começar; ele vale por sete dias.',
});
const inEnglish = (agency: string): Letter => ({
  subject: `${agency} invites you to Kavori`,
  text: 'Choose your password at the address below to begin; it works for seven days.',
});

export function registerInvitations(services: Services): void {
  const { api, accounts, documents, db } = services;
  const invite = (email: string, call: Pick<Call, 'request' | 'agency' | 'database'>): void => {
    const { code } = accounts.startPasswordReset(email, INVITATION_LIFE);
    const mail = {
      to: email,
      ...(agencyLanguage(services, call.database).startsWith('en') ? inEnglish : inPortuguese)(call.agency.name),
      link: `${call.request.protocol}://${call.request.host}/#/initial-config/invitation/${code}`,
      sent_at: new Date().toISOString(),
    };
    db.run('INSERT INTO mails (data) VALUES (?)', JSON.stringify(mail));
  };
  const pending = (call: Call): UserProfile => {
    const profile = memberOf(services, call);
    return profile.status === 'pending' ? profile : refuse(409, 'User has accepted the invitation');
  };

  api.post<{ user?: NewUser }>('/users', { admin: true }, (call) => {
    const { profile: own, password = '', rules, permissions, deals_rotations_ids = [], ...flat } = call.body.user ?? {};
    const given = { ...flat, ...own };
    const email = given.email?.trim().toLowerCase() ?? '';
    // Former colleagues are activated again instead, which keeps their records.
    if (documents.find<UserProfile>('usersProfile', { email }).some(({ data }) => accountIn(data, call.database)))
      refuse(409, 'userIsColleague');
    if (!/^[^\s@]+@[^\s@]+$/.test(email) || (password && password.length < 6)) refuse(400, 'Invalid user');
    const { name, account_type } = call.agency;
    freeAddress(services, email, 'userIsElsewhere');
    const account = accounts.create(email, password || randomBytes(24).toString('base64url'));
    const fullname =
      given.fullname || [given.firstname, given.lastname].filter(Boolean).join(' ') || email.split('@')[0]!;
    const chosen = rules ?? permissions ?? rulePresets['broker']!;
    createUser(
      services,
      {
        ...given,
        uid: account.uid,
        email,
        fullname,
        nickname: given.nickname ?? usualNickname(account.uid),
        database: call.database,
        databases: [call.database],
        databases_config: [
          {
            database: call.database,
            name,
            active: true,
            admin: chosen.admin === true,
            ...(account_type && { account_type }),
          },
        ],
        // Replaced by the user's presence at the first sign-in.
        ...(!password && { status: 'pending' }),
      },
      { [call.database]: chosen },
      { deals_rotations_ids },
    );
    if (!password) invite(email, call);
    return { uid: account.uid };
  });
  api.post('/user/:uid/invite', { admin: true }, (call) => {
    const profile = pending(call);
    // Another agency may have invited the same person.
    restoreAddress(services, profile, 'userIsElsewhere');
    invite(profile.email, call);
    return {};
  });
  // Only invited users can be deleted. Users who have worked here stay in the records and are deactivated instead.
  api.delete('/user/:uid', { admin: true }, (call) => {
    const { uid } = pending(call);
    requireNotOwner(services, call.database, uid);
    return db.transaction(() => {
      // Colleagues may already have assigned records to the invited user.
      handOver(services, { database: call.database, from: uid, to: call.user.uid, everything: true });
      for (const collection of ['users', 'usersProfile']) documents.delete(collection, uid);
      documents.delete('rules', `${call.database}:${uid}`);
      // Frees the e-mail address, so that the person can open an agency of their own.
      accounts.remove(uid);
      return {};
    });
  });
}
