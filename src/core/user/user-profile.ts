/** One agency that a user works in. */
export interface AgencyAccount {
  /** The agency's data set; requests name it. */
  database: string;
  name: string;
  active: boolean;
  admin: boolean;
  /** The kind of agency, "saas" among them; it trims the side menu. */
  account_type?: string;
  /** The user is only a guest here, until the agency takes the access back. */
  temp_access?: boolean;
  /** When the user's rules in the agency last changed; clients that see another moment read them again. */
  rules_changed_at?: string;
  /** The agency's own language and locale, where it has chosen them. */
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

/** What the user directory tells of a person to the whole agency. */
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
  /** The broker's registration. */
  license?: string;
  /** What the user tells of themselves. */
  about?: string;
  site?: string;
  social_networks?: { name: string; account: string }[];
  address?: UserAddress;
  /** The agency that the user was created in. */
  database: string;
  databases: string[];
  databases_config: AgencyAccount[];
  /** The agency that the user last chose, on any device. */
  x_current_database?: string;
  /** The user's own choice; without one the agency's holds. */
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

/** One card of the home page. */
export interface DashboardItem {
  name: string;
  /** What was chosen on the card: its switch in "show_all", the ranking's kind of deal in "segment". */
  config?: Record<string, unknown>;
  /** Only false hides the card. */
  show?: boolean;
}

/** The signed-in person: the user record, with the profile in it. */
export interface CurrentUser {
  uid: string;
  /** The chosen menu shortcuts, by agency. */
  shortcuts?: Record<string, ShortcutEntry[]>;
  /** The cards of the home page in the user's order, for all their agencies; missing until they change something. */
  dashboard?: DashboardItem[];
  profile: UserProfile;
}

export interface UserPresence {
  status: 'online' | 'offline';
  last_changed: number;
}
