import type { UserProfile } from '#core/user/user-profile';
import type { ChatMessage, ChatMessageStatus } from './chat-message';

/** What two users' conversation looks like from outside. */
export interface ChatRoom {
  /** Both members' uids. */
  users: Record<string, true>;
  chatId: string;
  /** Of the last complete message: its text, time and status, and the kind of what it carries, else its own. */
  lastMessage?: string;
  date?: string;
  lastMessageType?: string;
  lastMessageStatus?: ChatMessageStatus;
  /** Its key, and that of the one before it: so a message that is told twice counts once. */
  lastMessageId?: string;
  previousMessageId?: string;
  /** By uid. */
  messagesNotSeenCount?: Record<string, number>;
  /** The other member. It isn't stored. */
  user?: UserProfile;
}

const BETWEEN = '+';

/** Two users have one room, whichever of them opens it first. */
export const roomIdOf = (users: Record<string, true>): string => Object.keys(users).sort().join(BETWEEN);
export const membersOf = (roomId: string): string[] => roomId.split(BETWEEN);

export const peerOf = (roomId: string, uid: string | undefined): string =>
  membersOf(roomId).find((member) => member !== uid) ?? '';

export const peerIn = ({ users }: Pick<ChatRoom, 'users'>, uid: string): string | undefined =>
  Object.keys(users).find((member) => member !== uid);

export function notSeenBy(uid: string, rooms: readonly Pick<ChatRoom, 'messagesNotSeenCount'>[]): number {
  return rooms.reduce((sum, room) => sum + (room.messagesNotSeenCount?.[uid] ?? 0), 0);
}

/** A room that has only been opened stays out of the list. */
export function hasLastMessage({ lastMessage, lastMessageType }: ChatRoom): boolean {
  return !!lastMessage || (!!lastMessageType && lastMessageType !== 'text');
}

/** So many messages are read at a time. */
export const PAGE = 100;

export interface ChatPage {
  message_list: ChatMessage[];
  /** With the messages that aren't shown; 0 when there is no older page. */
  message_count: number;
  /** Where the next page begins; a page that isn't full is the last one. */
  cursor?: string;
}

interface StoredMessage {
  id: string;
  data: ChatMessage;
}

/** Of the other member's messages only the complete ones are shown. */
export function toPage(messages: readonly StoredMessage[], place: string, uid: string): ChatPage {
  const shown = messages.filter(({ data }) => data.status === 'sended' || data.userFrom === uid);
  return {
    message_list: shown.map(({ id, data }) => ({ ...data, messagePath: `${place}/${id}` })),
    message_count: messages.length,
    ...(messages.length >= PAGE && { cursor: messages.at(-1)!.data.date }),
  };
}
