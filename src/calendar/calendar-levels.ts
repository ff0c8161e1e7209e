import type { AccessLevel, UserRules } from '#core/user/user-rules';

export interface Viewer {
  user: { uid: string };
  rules: UserRules;
}

/** The user's level on a calendar: their own, or somebody else's. */
export function levelOnCalendar({ user, rules }: Viewer, uid: string): AccessLevel {
  if (rules.admin) return 'admin';
  return (uid === user.uid ? rules.calendar?.own : rules.calendar?.other) ?? 'without_permission';
}

/** What somebody has planned for another user is theirs, too. */
export function levelOnItem(viewer: Viewer, item: { user: string; created_by?: string | undefined }): AccessLevel {
  return levelOnCalendar(viewer, item.created_by === viewer.user.uid ? item.created_by : item.user);
}
