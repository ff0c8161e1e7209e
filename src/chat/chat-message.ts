import type { ContactKind } from '#contacts/contact-enums';

export type ChatMessageType =
  'text' | 'contact' | 'contactRequest' | 'property' | 'proposal' | 'resultProposal' | 'document' | 'image' | 'video';

/** "in_progress" while an attachment is uploaded, "error" if that has failed. */
export type ChatMessageStatus = 'sended' | 'in_progress' | 'error';

export type ChatItemStatus = 'pending' | 'accepted' | 'refused';

/** A record that is attached to a message. */
export interface ChatMessageItem {
  itemId: string;
  itemCode: string;
  type: ContactKind | 'property' | 'deal';
  /** The name of the record; a translation key after a request was refused. */
  title: string;
  profile_image_url: string;
  /** The sender's agency. */
  member_database?: string;
  /** The agency that owns the property, or the network of a proposal. */
  network_group_database?: string;
  sale_value?: number;
  rental_value?: number;
  /** The rent is the price of a day. */
  vacation_rental?: boolean;
  key_id?: string;
  proposal_key?: string;
  status?: ChatItemStatus;
  /** A shared contact as JSON; empty after a request was accepted. */
  object?: string;
  added?: boolean;
  /** The contact's code in the other agency, if its user has added the contact there. */
  addedCode?: string;
}

export interface ChatMessage {
  /** The sender's uid. */
  userFrom: string;
  /** The time at which the server stored it. */
  date: string;
  type: ChatMessageType;
  content: string;
  /** Whether the recipient has had the room open since. */
  seen: boolean;
  status: ChatMessageStatus;
  item?: ChatMessageItem;
  fileTitle?: string;
  filePath?: string;
  fileUrl?: string;
  /** The path in the document store, "chat/room/messages/message". It isn't stored. */
  messagePath?: string;
}

/** In characters. The document store accepts less than a megabyte; longer texts can be sent as a file. */
export const LONGEST_MESSAGE = 50_000;

/** A new message without the fields that are added when it is sent. */
export type NewChatMessage = Omit<ChatMessage, 'userFrom' | 'date' | 'messagePath'>;

export function newChatMessage(given: Partial<NewChatMessage> = {}): NewChatMessage {
  return { type: 'text', content: '', seen: false, status: 'sended', ...given };
}

export const messagesOf = (roomId: string): string => `chat/${roomId}/messages`;

/** The room and the message of a path. */
export function readMessagePath(path: string): { roomId: string; messageId: string } {
  const [, roomId = '', , messageId = ''] = path.split('/');
  return { roomId, messageId };
}

let count = 0;

/** Keys increase, so that messages of the same millisecond keep their order. */
export function newMessageId(now = Date.now()): string {
  count = (count + 1) % 36 ** 4;
  return `${now.toString(36).padStart(9, '0')}${count.toString(36).padStart(4, '0')}-${crypto.randomUUID().slice(0, 8)}`;
}
