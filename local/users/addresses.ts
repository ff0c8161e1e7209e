import type { UserProfile } from '#core/user/user-profile';
import { disconnectMailbox } from '#local/mail/accounts/mail-accounts';
import { type Reason, refuse } from '#local/refusal';
import type { Services } from '#local/services';

type Asked = Pick<Services, 'accounts' | 'documents'>;

/**
 * An e-mail address belongs to a user who works in an agency and, if invited, has accepted. Otherwise a new account may
 * use it. The earlier one then has no sign-in, and its profile stays in the records of its agency.
 */
function ownsAddress({ documents }: Asked, uid: string): boolean {
  const profile = documents.get<UserProfile>('usersProfile', uid);
  return !!profile && profile.status !== 'pending' && profile.databases_config.some((agency) => agency.active);
}

/** Whether the address belongs to a user other than `uid`. */
export function isAddressTaken(services: Asked, email: string, uid = ''): boolean {
  const holder = services.accounts.byEmail(email);
  return !!holder && holder.uid !== uid && ownsAddress(services, holder.uid);
}

/** Makes the address available to `uid`, or to a new account. Refuses if it belongs to another user. */
export function freeAddress(services: Asked, email: string, reason: Reason, uid = ''): void {
  if (isAddressTaken(services, email, uid)) refuse(409, reason);
  const holder = services.accounts.byEmail(email);
  if (!holder || holder.uid === uid) return;
  services.accounts.releaseAddress(holder.uid);
  disconnectMailbox(services, holder.uid);
}

/** Gives a user the sign-in back, in case another account has used the address in the meantime. */
export function restoreAddress(services: Asked, { uid, email }: UserProfile, reason: Reason): void {
  freeAddress(services, email, reason, uid);
  services.accounts.restoreAddress(uid, email);
}
