import type { DealSearchProfile } from '#deals/deal-search-profile';
import type { Property, PropertyPhoto } from '#properties/property';

/** Whose feed a post stands in. */
export const PostOwnerType = { RealEstate: 0, NetworkGroup: 1 } as const;
export type PostOwnerType = (typeof PostOwnerType)[keyof typeof PostOwnerType];

/** What a post carries. Records hold the name, never the number. */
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
  /** The key in the user directory. */
  db_id: string;
  fullname: string;
  profile_image_url: string | null;
  /** The author's agency. */
  company_name: string;
}

/** A property as posts show it. */
export type PostProperty = Omit<Property, 'photos'> & {
  /** In their order, whatever their category. */
  photos: PropertyPhoto[];
};

export interface NetworkPost {
  /** Null until the server knows the post. */
  db_id: string | null;
  type: PostTypeName;
  content: string;
  /** Each kind of post has one of these; null when it is gone. */
  deal_profile: DealSearchProfile | null;
  property: PostProperty | null;
  /** An address, or a new picture as a data address. */
  image_url: string;
  comments_count: number;
  user: PostAuthor | null;
  user_id: string;
  created_at: string | null;
}

/** A comment on a post, or a reply to one. */
export interface PostComment {
  db_id: string;
  /** Markup. */
  content: string;
  user: PostAuthor;
  user_id: string;
  created_at: string;
  /** Of a comment, as far as they have been read: at first the earliest one. */
  replies: PostComment[];
  replies_count: number;
  /** Only the client knows: all replies have been read. */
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
