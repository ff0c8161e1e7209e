import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import type { NetworkPost } from '#networks/network-post';

/** A post in the feed of an agency or a network. It is stored under the key of that agency or network. */
export interface StoredPost
  extends Stored, Pick<NetworkPost, 'type' | 'content' | 'deal_profile' | 'image_url' | 'user_id'> {
  /** The author's agency. */
  agency: string;
  /** A property of the author's agency. */
  property_id: number | null;
  created_at: string;
}

export interface StoredComment extends Stored {
  post: number;
  /** The comment that this one replies to; 0 for none. */
  reply_to: number;
  content: string;
  user_id: string;
  agency: string;
  created_at: string;
}

export const postRecords = openOnce<StoredPost>({
  name: 'network_post',
  columns: { age: (post) => -Date.parse(post.created_at) },
  orders: [['age']],
});

export const commentRecords = openOnce<StoredComment>({
  name: 'post_comment',
  columns: {
    post: (comment) => comment.post,
    reply_to: (comment) => comment.reply_to,
    at: (comment) => comment.created_at,
  },
  orders: [['post', 'reply_to', 'at']],
});
