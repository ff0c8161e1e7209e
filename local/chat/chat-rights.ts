import { type ChatMessage, messagesOf } from '#chat/chat-message';
import { type ChatRoom, membersOf, roomIdOf } from '#chat/chat-room';
import type { Account } from '#local/identity/accounts';
import type { Data } from '#local/live/documents';
import type { DocumentRight } from '#local/live/rights';
import { type Directory, profileSeenBy } from '#local/networks/acquaintance';
import { shapeOf } from '#local/rest/shapes';

/** The room's key contains the sorted uids of its two members. No other user has access. */
function isMember(user: Account | undefined, roomId: string): user is Account {
  const [first = '', second = '', third] = membersOf(roomId);
  return !!user && first < second && third === undefined && (user.uid === first || user.uid === second);
}

/** Users may write to each other while they know each other. They may always read their old messages. */
function mayTalk(user: Account | undefined, roomId: string, directory: Directory): boolean {
  return isMember(user, roomId) && membersOf(roomId).every((uid) => profileSeenBy(directory, user.uid, uid));
}

const same = (a: unknown, b: unknown): boolean => JSON.stringify(a) === JSON.stringify(b);
const without = (data: object, ...fields: string[]): object =>
  Object.fromEntries(Object.entries(data).filter(([field]) => !fields.includes(field)));

/**
 * Checks an update of a room. The other member's unseen count may only grow by one, and only if the update knows the
 * latest message: of two simultaneous updates, the second is refused and repeated. Users may only reset their own
 * count.
 */
function fitsRoom(uid: string, id: string, before: ChatRoom | undefined, after: ChatRoom): boolean {
  const [other] = membersOf(id).filter((member) => member !== uid);
  const [was, is] = [before, after].map((room) => room?.messagesNotSeenCount ?? {}) as [
    Record<string, number>,
    Record<string, number>,
  ];
  if (after.chatId !== id || roomIdOf(after.users) !== id || is[uid]) return false;
  if (!before) return same(Object.keys(after).sort(), ['chatId', 'users']);
  if (after.lastMessageId === before.lastMessageId)
    return (
      same(without(before, 'messagesNotSeenCount'), without(after, 'messagesNotSeenCount')) &&
      is[other!] === was[other!]
    );
  return after.previousMessageId === (before.lastMessageId ?? '') && is[other!] === (was[other!] ?? 0) + 1;
}

/**
 * Checks a change of a message. The sender may complete it, the recipient may mark it as seen, and both may change the
 * attached record.
 */
function fitsMessage(uid: string, before: ChatMessage | undefined, after: ChatMessage | undefined): boolean {
  if (!before) return after?.userFrom === uid && !after.seen;
  const own = before.userFrom === uid;
  if (!after) return own && before.status === 'in_progress';
  const changing = ['item', ...(own ? ['status', 'fileUrl'] : ['seen'])];
  return same(without(before, ...changing), without(after, ...changing));
}

const as = <T>(data: Data | undefined): T | undefined => data as T | undefined;

export const chatRights: Record<'chat' | 'chatUser', DocumentRight> = {
  chat: {
    read: isMember,
    write: (user, id, _before, after, directory) => mayTalk(user, id, directory) && same(after, {}),
  },
  chatUser: {
    read: (user, id, _data, directory) => mayTalk(user, id, directory),
    write: (user, id, before, after, directory) =>
      mayTalk(user, id, directory) && !!after && fitsRoom(user.uid, id, as(before), as<ChatRoom>(after)!),
    shape: shapeOf<ChatRoom>('room'),
  },
};

/** The rights on a room's messages. Undefined for other collections. */
export function messageRights(collection: string): DocumentRight | undefined {
  const [, roomId = ''] = collection.split('/');
  if (collection !== messagesOf(roomId)) return undefined;
  return {
    read: (user) => isMember(user, roomId),
    write: (user, _id, before, after, directory) =>
      mayTalk(user, roomId, directory) && fitsMessage(user.uid, as(before), as(after)),
    shape: shapeOf<ChatMessage>('chat_message'),
  };
}
