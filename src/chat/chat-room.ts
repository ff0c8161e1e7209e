import type { UserProfile } from '#core/user/user-profile';
import type { ChatMessage, ChatMessageStatus } from './chat-message';

/** A room as the list of chats shows it. */
export interface ChatRoom {
  /** The uids of both members. */
  users: Record<string, true>;
  chatId: string;
  /** Text, time and status of the last complete message. The type is that of its attached record, if any. */
  lastMessage?: string;
  date?: string;
  lastMessageType?: string;
  lastMessageStatus?: ChatMessageStatus;
  /** Keys of the last two messages, so that a repeated update doesn't count a message twice. */
  lastMessageId?: string;
  previousMessageId?: string;
  /** By uid. */
  messagesNotSeenCount?: Record<string, number>;
  /** The other member. It isn't stored. */
  user?: UserProfile;
}

const BETWEEN = '+';

/** The key doesn't depend on who opens the room, so two users never have two rooms. */
export const roomIdOf = (users: Record<string, true>): string => Object.keys(users).sort().join(BETWEEN);
export const membersOf = (roomId: string): string[] => roomId.split(BETWEEN);

export const peerOf = (roomId: string, uid: string | undefined): string =>
  membersOf(roomId).find((member) => member !== uid) ?? '';

export const peerIn = ({ users }: Pick<ChatRoom, 'users'>, uid: string): string | undefined =>
  Object.keys(users).find((member) => member !== uid);

export function notSeenBy(uid: string, rooms: readonly Pick<ChatRoom, 'messagesNotSeenCount'>[]): number {
  return rooms.reduce((sum, room) => sum + (room.messagesNotSeenCount?.[uid] ?? 0), 0);
}

/** Leaves out rooms without any messages. */
export function hasLastMessage({ lastMessage, lastMessageType }: ChatRoom): boolean {
  return !!lastMessage || (!!lastMessageType && lastMessageType !== 'text');
}

/** How many messages one request loads. */
export const PAGE = 100;

export interface ChatPage {
  message_list: ChatMessage[];
  /** Includes messages that aren't shown. 0 if there is no older page. */
  message_count: number;
  /** The start of the next page; missing on the last one. */
  cursor?: string;
}

interface StoredMessage {
  id: string;
  data: ChatMessage;
}

/** Leaves out incomplete messages of the other member. */
export function toPage(messages: readonly StoredMessage[], place: string, uid: string): ChatPage {
  const shown = messages.filter(({ data }) => data.status === 'sended' || data.userFrom === uid);
  return {
    message_list: shown.map(({ id, data }) => ({ ...data, messagePath: `${place}/${id}` })),
    message_count: messages.length,
    ...(messages.length >= PAGE && { cursor: messages.at(-1)!.data.date }),
  };
}
