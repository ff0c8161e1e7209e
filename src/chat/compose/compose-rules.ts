import type { FoundContact } from '#contacts/inputs/found-contact.component';
import type { Property } from '#properties/property';
import type { ChatMessageType } from '../chat-message';

export const ChatAttachmentTypeEnum = { Camera: 0, Gallery: 1, Documents: 2, Properties: 3, Contacts: 4 } as const;
type Kinds = typeof ChatAttachmentTypeEnum;
export type ChatAttachmentTypeEnum = Kinds[keyof Kinds];

/** What was chosen in the attachment menu. */
export type AttachmentChoice =
  | { type: Kinds['Camera']; item: FileToSend }
  | { type: Kinds['Gallery']; item: File }
  | { type: Kinds['Documents']; item: File }
  | { type: Kinds['Properties']; item: Property }
  | { type: Kinds['Contacts']; item: FoundContact };

/** What the photo page and the preview hand back. */
export interface FileToSend {
  file: File;
  description: string;
}

/** The files that can be sent, by their media type, and the message that each becomes. */
export const FILE_KINDS: Partial<Record<string, ChatMessageType>> = {
  'application/pdf': 'document',
  'image/jpeg': 'image',
  'image/gif': 'image',
  'image/png': 'image',
  'video/mp4': 'video',
};

export interface TextEdit {
  content: string;
  cursor: number;
}

export function insertAt({ content, cursor }: TextEdit, text: string): TextEdit {
  const before = content.slice(0, cursor) + text;
  return { content: before + content.slice(cursor), cursor: before.length };
}

/** Takes a whole code point, so that no half of an emoji stays behind. */
export function eraseAt({ content, cursor }: TextEdit): TextEdit {
  const before = [...content.slice(0, cursor)].slice(0, -1).join('');
  return { content: before + content.slice(cursor), cursor: before.length };
}
