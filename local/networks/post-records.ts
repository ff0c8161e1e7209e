import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import type { NetworkPost } from '#networks/network-post';

/** Feeds are told apart by their owner: an agency's data set, or a network's. */
export interface StoredPost
  extends Stored, Pick<NetworkPost, 'type' | 'content' | 'deal_profile' | 'image_url' | 'user_id'> {
  /** The author's agency. */
  agency: string;
  /** The property of that agency. */
  property_id: number | null;
  created_at: string;
}

export interface StoredComment extends Stored {
  post: number;
  /** The comment that it replies to; 0 for none. */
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

/** Everything that was written in a feed goes with its owner. */
export function removeFeed(services: Pick<Services, 'db'>, feed: string): void {
  for (const records of [postRecords(services), commentRecords(services)])
    for (const { db_id } of records.all(feed)) records.remove(feed, db_id);
}
