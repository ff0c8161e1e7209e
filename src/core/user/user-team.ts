import { editedOver } from '#core/utils/edited-over';

/** A user chosen in the users picker. "DELETE" marks a stored user to be removed. */
export interface UserSelection {
  db_id: string;
  action?: 'CREATE' | 'DELETE';
  fullname?: string;
  created_at?: string;
  /** Members of a team have these fields instead of `fullname` and `created_at`. */
  name?: string;
  nickname?: string;
  profile_image_url?: string;
  function?: string;
}

export interface UserTeam {
  db_id?: string;
  name: string;
  users: UserSelection[];
}

/** Applies the user's edits to the current team. Members that a colleague has removed in the meantime stay removed. */
export function teamOver(edited: UserTeam, before: UserTeam, now: UserTeam): UserTeam {
  const isMember = ({ db_id }: UserSelection): boolean => now.users.some((user) => user.db_id === db_id);
  return { ...editedOver(edited, before, now), users: edited.users.filter((user) => user.action || isMember(user)) };
}
