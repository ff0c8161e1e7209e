import type { AccessLevel, UserRules } from '#core/user/user-rules';

export interface Viewer {
  user: { uid: string };
  rules: UserRules;
}

/** The viewer's access level on the calendar of the user `uid`. */
export function levelOnCalendar({ user, rules }: Viewer, uid: string): AccessLevel {
  if (rules.admin) return 'admin';
  return (uid === user.uid ? rules.calendar?.own : rules.calendar?.other) ?? 'without_permission';
}

/** The author of an item has the level of their own calendar on it, also when another user is responsible. */
export function levelOnItem(viewer: Viewer, item: { user: string; created_by?: string | undefined }): AccessLevel {
  return levelOnCalendar(viewer, item.created_by === viewer.user.uid ? item.created_by : item.user);
}
