/** The partner who shared an item: a property, a deal or a contact. */
export interface ItemNetworkInfo {
  /** The partner agency's name and picture. */
  name: string;
  profile_image?: string | null;
  /** "revoked" after the partner has withdrawn the item. */
  status?: string;
  /** The network that the item is shared in, and the partner agency. */
  database?: string;
  member_database?: string;
  /** The uid of the partner's user who is responsible for the item. */
  user_id?: string;
}

export type ProposalStatus = 'pending' | 'accepted' | 'refused';

/** An agency's proposal to work together on a partner's property or deal. */
export interface NetworkProposal {
  db_key: string;
  /** The network that the item is shared in. */
  network_group_database: string;
  /** The proposing agency. */
  member_database: string;
  message: string;
  status: ProposalStatus;
  /** The user who made the proposal. */
  user: { email: string; fullname: string; profileImageUrl: string | null };
  created_at: string;
  /** The item, with the details that its owner's lists show. */
  property?: ProposedProperty;
  deal?: ProposedDeal;
}

interface ProposedProperty {
  db_id: string;
  code: string;
  profile_image_url: string | null;
  property_type: string;
  address: string;
  neighborhood: string;
  city: string;
  sale_value: number | null;
  rental_value: number | null;
}

interface ProposedDeal {
  db_id: string;
  code: string;
  title: string;
  value: number;
  contact?: { profile_image_url: string | null } | null;
}

export interface ProposalLists {
  /** Waiting for an answer. */
  pending: NetworkProposal[];
  /** Accepted. */
  active: NetworkProposal[];
  /** All of them, the latest first. */
  proposals: NetworkProposal[];
}
