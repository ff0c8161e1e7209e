import type { DealSearchProfile } from '#deals/deal-search-profile';
import type { Property, PropertyPhoto } from '#properties/property';

/** The kind of feed that contains a post. */
export const PostOwnerType = { RealEstate: 0, NetworkGroup: 1 } as const;
export type PostOwnerType = (typeof PostOwnerType)[keyof typeof PostOwnerType];

/** The kind of attachment. Records store the name, not the number. */
export const PostType = { deal: 0, property: 1, image: 2, text: 3 } as const;
export type PostTypeName = keyof typeof PostType;
export type PostType = (typeof PostType)[PostTypeName];

export const PostEditorMode = { create: 0, edit: 1 } as const;
export type PostEditorMode = (typeof PostEditorMode)[keyof typeof PostEditorMode];

/** The views of a network's page. */
export const NetworkPageSegment = { Details: 0, Feed: 1, Properties: 2 } as const;
export type NetworkPageSegment = (typeof NetworkPageSegment)[keyof typeof NetworkPageSegment];

/** Who wrote a post or a comment. */
export interface PostAuthor {
  /** The user's uid. */
  db_id: string;
  fullname: string;
  profile_image_url: string | null;
  /** The author's agency. */
  company_name: string;
}

/** A property as posts show it. */
export type PostProperty = Omit<Property, 'photos' | 'measure_type'> & {
  /** In their own order, not grouped by category. */
  photos?: PropertyPhoto[];
  measure_type?: string;
};

export interface NetworkPost {
  /** Null until the post is stored. */
  db_id: string | null;
  type: PostTypeName;
  content: string;
  /** The attachment for the post's type; null if it was deleted. */
  deal_profile: DealSearchProfile | null;
  property: PostProperty | null;
  /** A URL, or a new picture as a data URL. */
  image_url: string;
  comments_count: number;
  user: PostAuthor | null;
  user_id: string;
  created_at: string | null;
}

/** A comment on a post, or a reply to one. */
export interface PostComment {
  db_id: string;
  /** HTML. */
  content: string;
  user: PostAuthor;
  user_id: string;
  created_at: string;
  /** The replies that have been read. The server sends the earliest one with the comment. */
  replies: PostComment[];
  replies_count: number;
  /** Set by the client after all replies were read. */
  hideButtonMoreResponses?: boolean;
}

export interface NetworkPostList {
  posts: NetworkPost[];
  /** Empty on the last page. */
  cursor: string;
}

export interface PostCommentList {
  comments: PostComment[];
  /** Empty on the last page. */
  cursor: string;
}

export function newNetworkPost(given: Partial<NetworkPost> = {}): NetworkPost {
  return {
    db_id: null,
    type: 'text',
    content: '',
    deal_profile: null,
    property: null,
    image_url: '',
    comments_count: 0,
    user: null,
    user_id: '',
    created_at: null,
    ...given,
  };
}
