import type { ContactKind } from '#contacts/contact-enums';

export type ChatMessageType =
  'text' | 'contact' | 'contactRequest' | 'property' | 'proposal' | 'resultProposal' | 'document' | 'image' | 'video';

/** Complete, still uploading, or with an attachment that couldn't be uploaded. */
export type ChatMessageStatus = 'sended' | 'in_progress' | 'error';

export type ChatItemStatus = 'pending' | 'accepted' | 'refused';

/** The record that a message carries. */
export interface ChatMessageItem {
  itemId: string;
  itemCode: string;
  type: ContactKind | 'property' | 'deal';
  /** A name or place; the key of a text after a request was refused. */
  title: string;
  profile_image_url: string;
  /** The sender's agency. */
  member_database?: string;
  /** The agency whose property it is, or the network of a proposal. */
  network_group_database?: string;
  sale_value?: number;
  rental_value?: number;
  /** The rental value is that of a day. */
  vacation_rental?: boolean;
  key_id?: string;
  proposal_key?: string;
  status?: ChatItemStatus;
  /** A shared contact as JSON; empty once a request has been accepted. */
  object?: string;
  added?: boolean;
  /** The code of the copy that the recipient has made in another agency. */
  addedCode?: string;
}

export interface ChatMessage {
  /** The sender's uid. */
  userFrom: string;
  /** The server's time. */
  date: string;
  type: ChatMessageType;
  content: string;
  /** The recipient has had the room open since. */
  seen: boolean;
  status: ChatMessageStatus;
  item?: ChatMessageItem;
  fileTitle?: string;
  filePath?: string;
  fileUrl?: string;
  /** "chat/room/messages/message": where the message lies. It isn't stored. */
  messagePath?: string;
}

/** In characters. The store takes no message of a megabyte, and who has so much to say can send a file. */
export const LONGEST_MESSAGE = 50_000;

/** What a sender says; the rest is added on the way. */
export type NewChatMessage = Omit<ChatMessage, 'userFrom' | 'date' | 'messagePath'>;

export function newChatMessage(given: Partial<NewChatMessage> = {}): NewChatMessage {
  return { type: 'text', content: '', seen: false, status: 'sended', ...given };
}

export const messagesOf = (roomId: string): string => `chat/${roomId}/messages`;

/** The room and the message that a path names. */
export function readMessagePath(path: string): { roomId: string; messageId: string } {
  const [, roomId = '', , messageId = ''] = path.split('/');
  return { roomId, messageId };
}

let count = 0;

/** Messages of one sender that arrive within a millisecond stay in their order by it. */
export function newMessageId(now = Date.now()): string {
  count = (count + 1) % 36 ** 4;
  return `${now.toString(36).padStart(9, '0')}${count.toString(36).padStart(4, '0')}-${crypto.randomUUID().slice(0, 8)}`;
}
