import type { AgencyAccount, CurrentUser, UserProfile } from '#core/user/user-profile';
import type { UserRules } from '#core/user/user-rules';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { regionalSettings } from '#local/settings/agency-money';

type Asked = Pick<Call, 'params' | 'database'>;

export function accountIn(profile: UserProfile, database: string): AgencyAccount | undefined {
  return profile.databases_config.find((agency) => agency.database === database);
}

/** The user's rules in an agency. Whether the user is an administrator is stored in the account. */
export function rulesIn({ documents }: Pick<Services, 'documents'>, profile: UserProfile, database: string): UserRules {
  const stored = documents.get<UserRules>('rules', `${database}:${profile.uid}`);
  return { ...stored, admin: accountIn(profile, database)?.admin === true };
}

/** The agency's active users, without guests and those who haven't accepted their invitation. */
export function staffOf({ documents }: Services, database: string): UserProfile[] {
  return documents.find<UserProfile>('usersProfile').flatMap(({ data }) => {
    const account = accountIn(data, database);
    return account?.active && !account.temp_access && data.status !== 'pending' ? [data] : [];
  });
}

/** The first of these users who still works in the agency, else its administrator, who never leaves. */
export function whoIsThere({ documents }: Pick<Services, 'documents'>, database: string, users: string[]): string {
  const works = (uid: string): boolean => {
    const profile = documents.get<UserProfile>('usersProfile', uid);
    return !!profile && accountIn(profile, database)?.active === true;
  };
  return (
    users.find(works) ??
    documents.get<{ namespace_administrator?: string }>('parameters', database)?.namespace_administrator ??
    ''
  );
}

/** The e-mail addresses of those whose access to the agency has ended. A colleague may have taken over the address. */
export function formerAddresses({ documents }: Pick<Services, 'documents'>, database: string): Set<string> {
  const members = documents.find<UserProfile>('usersProfile').flatMap(({ data }) => {
    const account = accountIn(data, database);
    return account ? [{ email: data.email.toLowerCase(), active: account.active }] : [];
  });
  const present = new Set(members.flatMap(({ email, active }) => (active ? email : [])));
  return new Set(members.flatMap(({ email }) => (present.has(email) ? [] : email)));
}

/** The language in which a user gets notifications: the chosen one, else the agency's. */
export const languageOf = (services: Pick<Services, 'documents'>, database: string, uid: string): string =>
  services.documents.get<UserProfile>('usersProfile', uid)?.regional_settings?.language ||
  regionalSettings(services, database).language ||
  'pt-BR';

/** The user named in the request's path. Users of other agencies aren't found. */
export function memberOf({ documents }: Services, { params, database }: Asked): UserProfile {
  const profile = documents.get<UserProfile>('usersProfile', params['uid'] ?? '');
  return profile && accountIn(profile, database) ? profile : refuse(404, 'user_not_found');
}

export function selfOrAdmin({ params, user, agency }: Pick<Call, 'params' | 'user' | 'agency'>): void {
  if (params['uid'] !== user.uid && !agency.admin) refuse(403, 'notPermitted');
}

/** The user who opened the agency's account always stays an administrator. */
export function requireNotOwner({ documents }: Services, database: string, uid: string): void {
  const parameters = documents.get<{ namespace_administrator?: string }>('parameters', database);
  if (parameters?.namespace_administrator === uid) refuse(403, 'User is the agency administrator');
}

/** The nickname of users who haven't chosen one. */
export const usualNickname = (uid: string): string => uid.slice(0, 8);

/** Nicknames are unique across all agencies, whatever their letter case. */
export function nicknameTaken({ documents }: Pick<Services, 'documents'>, nickname = '', owner?: string): boolean {
  const wanted = nickname.trim().toLowerCase();
  return (
    !!wanted &&
    documents
      .find<UserProfile>('usersProfile')
      .some(({ id, data }) => id !== owner && data.nickname?.toLowerCase() === wanted)
  );
}

export function changeAccount(
  { documents }: Services,
  profile: UserProfile,
  database: string,
  change: Partial<AgencyAccount>,
): void {
  const databases_config = profile.databases_config.map((agency) =>
    agency.database === database ? { ...agency, ...change } : agency,
  );
  documents.update('usersProfile', profile.uid, { databases_config });
}

/** Writes a new user's record, profile and rules. The sign-in itself must exist already. */
export function createUser(
  { documents }: Services,
  profile: UserProfile,
  rules: Record<string, UserRules>,
  more: object = {},
): void {
  const created_at = new Date().toISOString();
  documents.set('users', profile.uid, { ...more, uid: profile.uid, created_at } satisfies Omit<
    CurrentUser,
    'profile'
  > & { created_at: string });
  documents.set('usersProfile', profile.uid, { created_at, ...profile });
  for (const [database, own] of Object.entries(rules)) documents.set('rules', `${database}:${profile.uid}`, own);
}
