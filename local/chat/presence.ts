import type { UserProfile } from '#core/user/user-profile';
import type { Services } from '#local/services';

/** Copies the live presence of a user to their profile, where the chat reads when they were last online. */
export function followPresence({ values, documents }: Services): void {
  values.listen((path) => {
    const [, uid] = /^usersProfile\/([^/]+)\/status$/.exec(path) ?? [];
    if (!uid) return;
    const [profile, status] = [documents.get<UserProfile>('usersProfile', uid), values.get(path)];
    if (profile && profile.status !== status)
      documents.update('usersProfile', uid, { status, lastView: new Date().toISOString() });
  });
}
