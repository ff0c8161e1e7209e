/*
 * Serves the posts and comments of two kinds of feed: that of the user's own agency and that of a
 * network. Each route first turns its call into a Feed, which refuses users outside the network;
 * the handlers then read and write records under the feed's owner, and PostView builds the posts
 * and comments they return. Network feeds also keep a count of unseen posts per member in
 * services.values: creating a post raises it, opening the first page clears it, and removing a
 * post lowers it for those who hadn't seen it.
 */
import { fillDealSearchProfile } from '#deals/deal-search-profile';
import { keptPicture } from '#local/files/pictures';
import { propertyRecords } from '#local/properties/property-records';
import { requireOnProperty } from '#local/properties/property-rights';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import {
  type NetworkPost,
  type NetworkPostList,
  type PostComment,
  type PostCommentList,
  PostType,
} from '#networks/network-post';
import { belongsTo, networkOf, peopleOf, type StoredNetwork, unseenPlace, type Who } from './network-records.ts';
import { commentRecords, postRecords, type StoredComment, type StoredPost } from './post-records.ts';
import { PostView } from './post-view.ts';
import { isOffered } from './shared-properties.ts';

const PAGE = 15;
const COMMENTS = 30;

type Asked = Pick<Call, 'database' | 'params' | 'user'>;

interface SentPost {
  post?: Partial<NetworkPost>;
}

interface SentComment {
  content?: string;
  /** The comment to reply to. */
  comment_id?: string;
}

/** The feed of a request: that of a network, for its members, or that of the user's own agency. */
interface Feed {
  /**
   * The database that the feed's posts and comments are stored under: the network's own for a
   * network, otherwise the agency's.
   */
  owner: string;
  /**
   * Set only for a network feed. Its presence switches on the unseen counts, the check of attached
   * properties and the network owner's right to delete.
   */
  network?: StoredNetwork;
}

export function registerPosts(services: Services): void {
  const { api } = services;
  // Both feeds get the same eight routes; only the prefix and the way to the feed differ.
  // feedOf(call) runs before the handler, so a user outside the network is refused before any post
  // is read.
  for (const [path, feedOf] of [
    ['', (call: Asked): Feed => ({ owner: call.database })],
    ['/network/:network', (call: Asked): Feed => networkFeed(services, call)],
  ] as const) {
    api.get(`${path}/posts`, {}, (call) => listPosts(services, call, feedOf(call)));
    api.post<SentPost>(`${path}/posts`, {}, (call) => createPost(services, call, feedOf(call)));
    api.post<SentPost>(`${path}/post/:post`, {}, (call) => changePost(services, call, feedOf(call)));
    api.delete(`${path}/post/:post`, {}, (call) => removePost(services, call, feedOf(call)));
    api.get(`${path}/post/:post/comments`, {}, (call) => listComments(services, call, feedOf(call)));
    api.get(`${path}/post/:post/comments/:comment/replies`, {}, (call) => listReplies(services, call, feedOf(call)));
    api.post<SentComment>(`${path}/post/:post/comments`, {}, (call) => createComment(services, call, feedOf(call)));
    api.delete(`${path}/post/:post/comments/:comment`, {}, (call) => removeComment(services, call, feedOf(call)));
  }
}

function networkFeed(services: Services, { database, params, user }: Asked): Feed {
  const network = networkOf(services, params['network'] ?? '') ?? refuse(404, 'Network not found');
  if (!belongsTo(network, { uid: user.uid, database })) refuse(403, 'User is no member of the network');
  return { owner: network.database, network };
}

const requestedPost = (services: Services, { params }: Asked, { owner }: Feed): StoredPost =>
  postRecords(services).get(owner, params['post'] ?? '') ?? refuse(404, 'Post not found');

/**
 * The comment must hang on the post in the path: one from another post of the same feed counts as
 * not found.
 */
function commentIn(services: Services, { owner }: Feed, post: StoredPost, id: string | undefined): StoredComment {
  const comment = commentRecords(services).get(owner, id ?? '');
  return comment?.post === post.db_id ? comment : refuse(404, 'Comment not found');
}

function listPosts(services: Services, call: Call, feed: Feed): NetworkPostList {
  const cursor = call.query['cursor'] ?? '';
  const page = postRecords(services).page(feed.owner, { order: ['age'], limit: PAGE, cursor });
  // An empty cursor means the first page, which holds the latest posts, so only then is the count
  // cleared. Loading older posts leaves it alone.
  if (feed.network && !cursor) markSeen(services, call.user.uid, feed.network);
  const view = new PostView(services, call, feed);
  return { posts: page.rows.map((post) => view.post(post)), cursor: page.cursor };
}

function markSeen({ values }: Services, uid: string, network: StoredNetwork): void {
  const place = unseenPlace(uid, network);
  // Null stands for nothing unseen. If it is already null, opening the feed again writes nothing.
  if (values.get(place) !== null) values.set(place, null);
}

function createPost(services: Services, call: Call<SentPost>, feed: Feed): NetworkPost {
  const content = contentOf(services, call, call.body.post ?? refuse(400, 'Invalid request'));
  // Partners could neither open this property nor propose a partnership on it.
  if (feed.network && content.property_id && !isOffered(services, feed.network, call.database, content.property_id))
    refuse(409, 'Item is not shared in the network');
  const post = postRecords(services).insert(feed.owner, content);
  if (feed.network) countUnseen(services, feed.network, { uid: call.user.uid, database: call.database });
  return new PostView(services, call, feed).post(post);
}

function changePost(services: Services, call: Call<SentPost>, feed: Feed): object {
  const post = requestedPost(services, call, feed);
  // Stricter than removal: the network's owner may delete a post of someone else, but not edit it.
  if (post.user_id !== call.user.uid) refuse(403, 'notPermitted');
  const content = String(call.body.post?.content ?? '');
  if (post.type === 'text' && !content) refuse(400, 'Post is empty');
  // Only the text can be edited, not the attachment.
  postRecords(services).update(feed.owner, post.db_id, { content });
  return {};
}

function removePost(services: Services, call: Call, feed: Feed): object {
  const post = requestedPost(services, call, feed);
  requireAuthorOrOwner(feed, post, call);
  // Has to come before the removal, because uncountUnseen looks for the post among those still
  // stored.
  if (feed.network) uncountUnseen(services, feed.network, post);
  const comments = commentRecords(services);
  // Replies carry the key of the post too, so this finds them along with the comments they answer.
  for (const { db_id } of comments.all(feed.owner, { post: post.db_id })) comments.remove(feed.owner, db_id);
  postRecords(services).remove(feed.owner, post.db_id);
  return {};
}

function listComments(services: Services, call: Call, feed: Feed): PostCommentList {
  const { db_id: post } = requestedPost(services, call, feed);
  const page = commentRecords(services).page(feed.owner, {
    where: { post, reply_to: 0 },
    order: ['at'],
    limit: COMMENTS,
    cursor: call.query['cursor'] ?? '',
  });
  const view = new PostView(services, call, feed);
  return { comments: page.rows.map((comment) => view.comment(comment)), cursor: page.cursor };
}

function listReplies(services: Services, call: Call, feed: Feed): PostComment[] {
  const post = requestedPost(services, call, feed);
  // Checks that the comment belongs to the post before its key is used as a filter. The key of a
  // reply gives an empty list, since createComment lets no reply point to another reply.
  const { db_id: reply_to } = commentIn(services, feed, post, call.params['comment']);
  const view = new PostView(services, call, feed);
  return commentRecords(services)
    .all(feed.owner, { post: post.db_id, reply_to }, ['at'])
    .map((reply) => view.comment(reply));
}

function createComment(services: Services, call: Call<SentComment>, feed: Feed): PostComment {
  const post = requestedPost(services, call, feed);
  const { content = '', comment_id } = call.body;
  if (!content.trim()) refuse(400, 'Comment is empty');
  // A reply to a reply is stored as a reply to the same comment.
  const parent = comment_id ? commentIn(services, feed, post, comment_id) : undefined;
  // Threads are one level deep. Replying to comment 7, whose reply_to is 0, stores 7; if that
  // reply gets key 9, replying to 9 stores its reply_to, again 7. Otherwise the second reply would
  // be missing from listReplies for comment 7.
  const comment = commentRecords(services).insert(feed.owner, {
    post: post.db_id,
    reply_to: parent ? parent.reply_to || parent.db_id : 0,
    content,
    user_id: call.user.uid,
    agency: call.database,
    created_at: new Date().toISOString(),
  });
  return new PostView(services, call, feed).comment(comment);
}

function removeComment(services: Services, call: Call, feed: Feed): object {
  const post = requestedPost(services, call, feed);
  const comment = commentIn(services, feed, post, call.params['comment']);
  requireAuthorOrOwner(feed, comment, call);
  const comments = commentRecords(services);
  // One level of replies is enough here, as createComment never nests deeper. If the comment is
  // itself a reply, the list is empty and only that reply goes.
  const replies = comments.all(feed.owner, { post: post.db_id, reply_to: comment.db_id });
  for (const { db_id } of [comment, ...replies]) comments.remove(feed.owner, db_id);
  return {};
}

function requireAuthorOrOwner({ network }: Feed, { user_id }: StoredPost | StoredComment, { user }: Asked): void {
  // In an agency feed there is no network owner, so the second entry is undefined and only the
  // author passes.
  if (![user_id, network?.owner.user_id].includes(user.uid)) refuse(403, 'notPermitted');
}

/** Checks a new post. Its author must be allowed to see the attached property. */
function contentOf(
  services: Services,
  call: Pick<Call, 'user' | 'rules' | 'database'>,
  sent: Partial<NetworkPost>,
): Omit<StoredPost, 'db_id' | 'code'> {
  const { type = 'text', content = '' } = sent;
  // Looks at own keys only, so that inherited names such as 'toString' aren't taken for a type.
  if (!Object.hasOwn(PostType, type)) refuse(400, 'Invalid post');
  const property =
    type === 'property' ? propertyRecords(services).get(call.database, sent.property?.db_id ?? '') : undefined;
  if (property) requireOnProperty(call, property, 'read');
  const { action: _, ...deal_profile } = fillDealSearchProfile(sent.deal_profile ?? {});
  const image_url = type === 'image' ? (keptPicture(services, 'networks', sent.image_url, null) ?? '') : '';
  // Each type needs its own content. The deal check uses what was sent, because the filled profile
  // is an object even when nothing came.
  if (
    (type === 'text' && !content) ||
    (type === 'property' && !property) ||
    (type === 'image' && !image_url) ||
    (type === 'deal' && !sent.deal_profile)
  )
    refuse(400, 'Post is empty');
  return {
    type,
    content,
    deal_profile: type === 'deal' ? deal_profile : null,
    property_id: property?.db_id ?? null,
    image_url,
    user_id: call.user.uid,
    agency: call.database,
    created_at: new Date().toISOString(),
  };
}

/** Adds one to the count of unseen posts of all other members. */
export function countUnseen(services: Services, network: StoredNetwork, author: Who): void {
  const { values, db } = services;
  db.transaction(() => {
    for (const { uid } of peopleOf(services, network)) {
      const place = unseenPlace(uid, network);
      // A cleared or missing count is taken as 0 first, so null turns into 1 and 4 into 5.
      if (uid !== author.uid) values.set(place, (Number(values.get(place)) || 0) + 1);
    }
  });
}

/**
 * Subtracts one for members who hadn't seen the deleted post. Unseen posts are always the latest ones by other members.
 */
function uncountUnseen(services: Services, network: StoredNetwork, post: StoredPost): void {
  const { values, db } = services;
  const latest = postRecords(services).all(network.database, {}, ['age']);
  db.transaction(() => {
    for (const { uid } of peopleOf(services, network)) {
      const place = unseenPlace(uid, network);
      const count = Number(values.get(place)) || 0;
      // With a count of 2 and others' posts 9, 8 and 5, latest first, posts 9 and 8 are unseen.
      // Deleting 8 lowers the count to 1; deleting 5 leaves it at 2. The member's own posts are
      // taken out first, since countUnseen never counted them.
      const unseen = latest.filter(({ user_id }) => user_id !== uid).slice(0, count);
      // A count of 1 goes to null and not to 0, the same mark that markSeen leaves.
      if (unseen.some(({ db_id }) => db_id === post.db_id)) values.set(place, count - 1 || null);
    }
  });
}
