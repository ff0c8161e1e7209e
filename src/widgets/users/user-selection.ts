import type { UserEntry } from '#core/user/users.service';
import type { UserSelection } from '#core/user/user-team';

/** The fields of a user that the picker needs. */
export type UserChoice = Pick<UserEntry, 'db_id' | 'fullname' | 'profile_image_url' | 'function' | 'active'>;

export function isPicked(entry: UserSelection): boolean {
  return entry.action !== 'DELETE';
}

/** The entry of a newly selected user: a team member, or an entry with the current time. */
function pick({ db_id, fullname, profile_image_url, function: job }: UserChoice, forTeam: boolean): UserSelection {
  if (!forTeam) return { db_id, fullname, action: 'CREATE', created_at: new Date().toISOString() };
  return { db_id, name: fullname, action: 'CREATE', profile_image_url, function: job };
}

/** Adds or removes a user. A stored entry is only marked as removed, because the server must delete it. */
export function togglePick(selection: readonly UserSelection[], user: UserChoice, forTeam: boolean): UserSelection[] {
  const entry = selection.find(({ db_id }) => db_id === user.db_id);
  if (!entry) return [...selection, pick(user, forTeam)];
  const picked = isPicked(entry);
  if (picked && entry.created_at) return selection.filter((other) => other !== entry);
  return selection.map((other) => (other === entry ? { ...other, action: picked ? 'DELETE' : 'CREATE' } : other));
}
