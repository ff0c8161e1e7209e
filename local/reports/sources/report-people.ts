import type { UserProfile } from '#core/user/user-profile';
import type { Services } from '#local/services';

/** Returns a function that finds users' names by uid, reading each only once. */
export function namesOfUsers({ documents }: Services): (uid: string | undefined) => string {
  const known = new Map<string, string>();
  return (uid) => {
    if (!uid) return '';
    if (!known.has(uid)) known.set(uid, documents.get<UserProfile>('usersProfile', uid)?.fullname ?? '');
    return known.get(uid)!;
  };
}
