import { editedOver } from '#core/utils/edited-over';

/** One pick of the users picker; "DELETE" marks a stored user that is to go. */
export interface UserSelection {
  db_id: string;
  action?: 'CREATE' | 'DELETE';
  fullname?: string;
  created_at?: string;
  /** Members of a team carry these instead of fullname and created_at. */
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

/** The team as it is `now`, with what was edited here: whom a colleague has taken out stays out. */
export function teamOver(edited: UserTeam, before: UserTeam, now: UserTeam): UserTeam {
  const isMember = ({ db_id }: UserSelection): boolean => now.users.some((user) => user.db_id === db_id);
  return { ...editedOver(edited, before, now), users: edited.users.filter((user) => user.action || isMember(user)) };
}
