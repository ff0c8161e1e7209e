import type { UserProfile } from '#core/user/user-profile';
import type { Services } from '#local/services';

/** Rooms read from the profile whether somebody is there, and since when not. It follows the live value. */
export function followPresence({ values, documents }: Services): void {
  values.listen((path) => {
    const [, uid] = /^usersProfile\/([^/]+)\/status$/.exec(path) ?? [];
    if (!uid) return;
    const [profile, status] = [documents.get<UserProfile>('usersProfile', uid), values.get(path)];
    if (profile && profile.status !== status)
      documents.update('usersProfile', uid, { status, lastView: new Date().toISOString() });
  });
}
