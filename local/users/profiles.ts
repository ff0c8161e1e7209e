import type { UserProfile } from '#core/user/user-profile';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import { refuseField } from '#local/rest/shapes';
import type { Services } from '#local/services';
import type { PasswordChange } from '#users/password-change';
import { freeAddress } from './addresses.ts';
import { accountIn, nicknameTaken, requireNotOwner } from './user-records.ts';

/** Fields of a profile that clients may change. Agencies and rules have routes of their own. */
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

/** Saves the profile, the e-mail address and the password together, or none of them. */
export function changeProfile(
  services: Services,
  call: Pick<Call, 'user' | 'database'>,
  profile: UserProfile,
  sent: Partial<UserProfile>,
  passwords?: PasswordChange,
): void {
  const { accounts, documents, db } = services;
  const own = call.user.uid === profile.uid;
  const { nickname = profile.nickname, email = profile.email } = sent;
  if (sent.fullname?.trim() === '') refuseField('user.fullname');
  if (nickname !== profile.nickname && !nickname?.trim()) refuseField('user.nickname');
  if (nickname !== profile.nickname && nicknameTaken(services, nickname, profile.uid)) refuse(409, 'nicknameTaken');
  if (passwords && !own) refuse(403, 'notPermitted');
  const moves = email.trim().toLowerCase() !== profile.email;
  if (moves && !/^[^\s@]+@[^\s@]+$/.test(email.trim())) refuseField('user.email');
  // With a password reset sent to the new address, its owner could sign in to all of the user's agencies.
  if (moves && !own) {
    requireNotOwner(services, call.database, profile.uid);
    if (profile.databases_config.length > 1) refuse(403, 'userIsElsewhere');
  }
  db.transaction(() => {
    if (moves) freeAddress(services, email, 'accountExists', profile.uid);
    if (passwords) accounts.changePassword(profile.email, passwords.password ?? '', passwords.newPassword ?? '');
    documents.update('usersProfile', profile.uid, {
      ...Object.fromEntries(Object.entries(sent).filter(([field]) => PROFILE_FIELDS.includes(field))),
      ...(moves && { email: accounts.changeEmail(profile.uid, email) }),
    });
  });
}

/** Users upload to their own folder. Administrators may also upload photos for users of their agency. */
export function mayUpload({ documents }: Pick<Services, 'documents'>, uid: string, place: string): boolean {
  if (place.includes('..')) return false;
  if (place.startsWith(`users/${uid}/`)) return true;
  const [, other = ''] = /^users\/([^/]+)\/profile-photo$/.exec(place) ?? [];
  const [own, theirs] = [uid, other].map((id) => documents.get<UserProfile>('usersProfile', id));
  return (
    !!theirs &&
    !!own?.databases_config.some(({ active, admin, database }) => active && admin && accountIn(theirs, database))
  );
}
