import { fill } from '#core/utils/fill';

/** A user who belongs to a network or waits for an answer. */
export interface NetworkMember {
  /** The uid. */
  user_id: string;
  /** The agency through which the user belongs to the network. */
  database: string;
  name?: string;
  email?: string;
  profile_image_url?: string | null;
  function?: string;
  /** "pending" until the network or the user accepts. */
  status?: 'active' | 'pending';
}

/** An agency whose users all belong to the network. */
export interface NetworkAgencyMember {
  database: string;
  status: 'active' | 'pending';
}

/** Agencies that share posts, properties and deals. */
export interface Network {
  /** Null until the network is stored. */
  db_id: number | null;
  /** The network's key in all requests, used like an agency's. */
  database: string;
  name: string;
  description: string;
  profile_image_url: string | null;
  /** A newly chosen picture as a data URL, which is uploaded with the next save. */
  profile_image: string | null;
  email: string[];
  phone: { country_code: string; number: string }[];
  social_networks: { name: string; account: string }[];
  site: string;
  cities: string;
  /** Users must ask to join. */
  private: boolean;
  /** Users who joined without their agency share nothing. */
  allow_sync_only_real_estate: boolean;
  /** Only properties changed within this many days are shared; 0 for all. */
  rental_updated_days: number;
  sale_updated_days: number;

  members: NetworkMember[];
  /** Only for a new network: users of other agencies to invite. */
  other_members: NetworkMember[];
  real_estate_members: NetworkAgencyMember[];
  /** The signed-in user's own membership. */
  member_found: NetworkMember | null;
  user_owner_id: string;
  user_owner_email: string;
  /** The owner's agency. */
  company_name: string;

  /** What the user hasn't seen yet. */
  new_posts: number;
  new_properties: number;
  total_members: number;
  total_properties: number;
  /** Deals and properties that partners closed together. */
  total_deals: number;
}

export interface NetworkLists {
  networks_active: { networks: Network[] };
  /** Networks that haven't answered the user's request to join. */
  networks_pending?: { networks: Network[] };
}

/** An invitation, or a request to join, that waits for an answer by the user or their agency. */
export interface NetworkInvitation {
  /** The user who would join, and their agency. */
  user_id: string;
  database: string;
  network_database: string;
  network_name: string;
  network_image_url: string | null;
  /** True if the network invites the user, false if the user asks to join a network of this agency. */
  invited: boolean;
  name: string;
  profile_image_url: string | null;
  company_name: string;
  /** The whole agency would join. */
  all: boolean;
}

export interface NetworkInvitationList {
  invitations: NetworkInvitation[];
}

/** The user or the whole agency that joined or left. */
export type NetworkMembershipChange =
  { member: NetworkMember; real_estate?: undefined } | { real_estate: NetworkAgencyMember; member?: undefined };

/** Why a network couldn't be saved, and which administrator can save it. */
export interface NetworkUpdateError {
  /** A translation key. */
  message: string;
  namespace_administrator_name: string;
  namespace_administrator_email: string;
}

/** A row of the search for members. */
export interface NetworkMemberRow {
  /** The uid. */
  db_id: string;
  database: string;
  fullname: string;
  function?: string;
  profile_image_url: string | null;
}

export function fillNetwork(given: Partial<Network> = {}): Network {
  return fill<Network>(
    {
      db_id: null,
      database: '',
      name: '',
      description: '',
      profile_image_url: null,
      profile_image: null,
      email: [],
      phone: [],
      social_networks: [],
      site: '',
      cities: '',
      private: false,
      allow_sync_only_real_estate: false,
      rental_updated_days: 0,
      sale_updated_days: 0,
      members: [],
      other_members: [],
      real_estate_members: [],
      member_found: null,
      user_owner_id: '',
      user_owner_email: '',
      company_name: '',
      new_posts: 0,
      new_properties: 0,
      total_members: 0,
      total_properties: 0,
      total_deals: 0,
    },
    given,
  );
}
