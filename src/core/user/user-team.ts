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
