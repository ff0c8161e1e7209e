import { type ChatMessage, messagesOf } from '#chat/chat-message';
import { type ChatRoom, membersOf, roomIdOf } from '#chat/chat-room';
import type { Account } from '#local/identity/accounts';
import type { Data } from '#local/live/documents';
import type { DocumentRight } from '#local/live/rights';
import { type Directory, profileSeenBy } from '#local/networks/acquaintance';
import { shapeOf } from '#local/rest/shapes';

/** A room's key names its two members in their order; it is theirs alone. */
function isMember(user: Account | undefined, roomId: string): user is Account {
  const [first = '', second = '', third] = membersOf(roomId);
  return !!user && first < second && third === undefined && (user.uid === first || user.uid === second);
}

/** Only those who know each other talk; what was said stays theirs to read. */
function mayTalk(user: Account | undefined, roomId: string, directory: Directory): boolean {
  return isMember(user, roomId) && membersOf(roomId).every((uid) => profileSeenBy(directory, user.uid, uid));
}

const same = (a: unknown, b: unknown): boolean => JSON.stringify(a) === JSON.stringify(b);
const without = (data: object, ...fields: string[]): object =>
  Object.fromEntries(Object.entries(data).filter(([field]) => !fields.includes(field)));

/**
 * What the other member hasn't seen grows one by one and from the room as it stands, so that of two
 * messages at once both count; what one hasn't seen oneself can only go.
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

/** The sender completes a message, the other member sees it, and both answer what it carries. */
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

/** The rights on the messages of a room, where the collection is one. */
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
