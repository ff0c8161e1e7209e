/** The partner that an item came from: a property, a deal or a contact. */
export interface ItemNetworkInfo {
  /** The partner agency's name and picture. */
  name: string;
  profile_image?: string | null;
  /** "revoked" once the partner has withdrawn the item. */
  status?: string;
  /** The network through which it is shared, and the partner agency itself. */
  database?: string;
  member_database?: string;
  /** The uid of the partner's user who looks after the item. */
  user_id?: string;
}

export type ProposalStatus = 'pending' | 'accepted' | 'refused';

/** An agency's wish to work a partner's property or deal together. */
export interface NetworkProposal {
  db_key: string;
  /** The network through which the item is shared. */
  network_group_database: string;
  /** The proposing agency. */
  member_database: string;
  message: string;
  status: ProposalStatus;
  /** Who proposes it. */
  user: { email: string; fullname: string; profileImageUrl: string | null };
  created_at: string;
  /** What it is about, as its owner's lists show it. */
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
  contact: { profile_image_url: string | null };
}

export interface ProposalLists {
  /** Waiting for an answer. */
  pending: NetworkProposal[];
  /** Accepted. */
  active: NetworkProposal[];
  /** All of them, the latest first. */
  proposals: NetworkProposal[];
}
