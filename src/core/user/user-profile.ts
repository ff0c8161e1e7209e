/** An agency to which the user has access. */
export interface AgencyAccount {
  /** The key by which requests name the agency. */
  database: string;
  name: string;
  active: boolean;
  admin: boolean;
  /** The type of agency, such as "saas". It decides which menu entries are shown. */
  account_type?: string;
  /** The user is a guest until the agency revokes the access. */
  temp_access?: boolean;
  /** When the user's rules in this agency last changed. Clients read the rules again when this changes. */
  rules_changed_at?: string;
  /** The agency's own settings, if it has chosen any. */
  regional_settings?: RegionalSettings;
}

export interface RegionalSettings {
  language: string;
  local: string;
  timezone?: string;
}

export interface PhoneEntry {
  country_code: string;
  number: string;
  type: string;
  alpha2Code: string;
}

export interface AppReviewAnswer {
  action: 'yes' | 'no';
  date: string;
  message: string;
}

export interface UserAddress {
  zip_code?: string;
  address?: string;
  address_complement?: string;
  neighborhood?: string;
  city?: string;
  state?: string;
  country?: string;
}

/** The part of a user's data that colleagues may see. */
export interface UserProfile {
  uid: string;
  email: string;
  fullname: string;
  firstname?: string;
  lastname?: string;
  nickname?: string;
  function?: string;
  gender?: string;
  birthday?: string;
  profession?: string;
  phones?: PhoneEntry[];
  profile_image_url?: string;
  cpf?: string;
  /** The broker's license number. */
  license?: string;
  /** The user's description of themselves. */
  about?: string;
  site?: string;
  social_networks?: { name: string; account: string }[];
  address?: UserAddress;
  /** The agency in which the user was created. */
  database: string;
  databases: string[];
  databases_config: AgencyAccount[];
  /** The agency that the user chose last, on any device. */
  x_current_database?: string;
  /** The user's own settings. If missing, the agency's apply. */
  regional_settings?: RegionalSettings;
  last_version?: string;
  next_rating_date?: string;
  rating_history?: AppReviewAnswer[];
  status?: string;
  lastView?: string;
}

export interface ShortcutEntry {
  name: string;
}

/** A card on the home page. */
export interface DashboardItem {
  name: string;
  /** Settings of the card: its switch in "show_all", the kind of deal of the ranking in "segment". */
  config?: Record<string, unknown>;
  /** Only false hides the card. */
  show?: boolean;
}

/** The signed-in user's record with the profile. */
export interface CurrentUser {
  uid: string;
  /** The chosen menu shortcuts by agency. */
  shortcuts?: Record<string, ShortcutEntry[]>;
  /** The cards of the home page in the user's order, for all agencies. Missing until the user changes them. */
  dashboard?: DashboardItem[];
  profile: UserProfile;
}

export interface UserPresence {
  status: 'online' | 'offline';
  last_changed: number;
}
