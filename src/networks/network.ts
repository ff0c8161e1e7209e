import { fill } from '#core/utils/fill';

/** A user who belongs to a network, or waits to. */
export interface NetworkMember {
  /** The uid. */
  user_id: string;
  /** The agency that the user belongs to the network with. */
  database: string;
  name?: string;
  email?: string;
  profile_image_url?: string | null;
  function?: string;
  /** "pending" while somebody has to agree. */
  status?: 'active' | 'pending';
}

/** An agency that belongs to a network with all its users. */
export interface NetworkAgencyMember {
  database: string;
  status: 'active' | 'pending';
}

/** Agencies that share posts, properties and deals. */
export interface Network {
  /** Null until the server knows the network. */
  db_id: number | null;
  /** The network's own data set; every operation on the network names it. */
  database: string;
  name: string;
  description: string;
  profile_image_url: string | null;
  /** A newly chosen picture as a data address; it goes up with the next save. */
  profile_image: string | null;
  email: string[];
  phone: { country_code: string; number: string }[];
  social_networks: { name: string; account: string }[];
  site: string;
  cities: string;
  /** Whoever wants to join has to ask. */
  private: boolean;
  /** Brokers who joined alone share nothing. */
  allow_sync_only_real_estate: boolean;
  /** Only properties that were changed within so many days are shared; 0 for all. */
  rental_updated_days: number;
  sale_updated_days: number;

  members: NetworkMember[];
  /** Only of a new network: users of other agencies, who are invited. */
  other_members: NetworkMember[];
  real_estate_members: NetworkAgencyMember[];
  /** The signed-in user's own part in the network. */
  member_found: NetworkMember | null;
  /** That part is an invitation, which waits for the user and not for the network. */
  invited: boolean;
  user_owner_id: string;
  user_owner_email: string;
  /** The owner's agency. */
  company_name: string;
  /** The network has a public web site. */
  portal_active: boolean;

  /** What the user hasn't seen yet. */
  new_posts: number;
  new_properties: number;
  total_members: number;
  total_properties: number;
  /** Closed by partners together. */
  total_deals: number;
}

export interface NetworkLists {
  networks_active: { networks: Network[] };
  /** Those that haven't answered a request to join. */
  networks_pending?: { networks: Network[] };
}

/** An invitation, or a request to join, that waits for the user's agency. */
export interface NetworkInvitation {
  /** Whom it is about, and their agency. */
  user_id: string;
  database: string;
  network_database: string;
  network_name: string;
  network_image_url: string | null;
  /** True when the network invites, false when somebody wants to join a network of ours. */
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

/** Who joined or left: a user, or a whole agency. */
export type NetworkMembershipChange =
  { member: NetworkMember; real_estate?: undefined } | { real_estate: NetworkAgencyMember; member?: undefined };

/** Why a network couldn't be saved, and who could have done it. */
export interface NetworkUpdateError {
  /** A translation key. */
  message: string;
  namespace_administrator_name: string;
  namespace_administrator_email: string;
}

/** A user as a network's members are searched. */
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
      invited: false,
      user_owner_id: '',
      user_owner_email: '',
      company_name: '',
      portal_active: false,
      new_posts: 0,
      new_properties: 0,
      total_members: 0,
      total_properties: 0,
      total_deals: 0,
    },
    given,
  );
}
