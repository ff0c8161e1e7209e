import type { FoundContact } from '#contacts/inputs/found-contact.component';
import type { Property } from '#properties/property';
import type { ChatMessageType } from '../chat-message';

export const ChatAttachmentTypeEnum = { Camera: 0, Gallery: 1, Documents: 2, Properties: 3, Contacts: 4 } as const;
type Kinds = typeof ChatAttachmentTypeEnum;
export type ChatAttachmentTypeEnum = Kinds[keyof Kinds];

export const ChatMultimediaTypeEnum = { image: 0, video: 1 } as const;
export type ChatMultimediaTypeEnum = (typeof ChatMultimediaTypeEnum)[keyof typeof ChatMultimediaTypeEnum];

/** The user's choice in the menu of attachments. */
export type AttachmentChoice =
  | { type: Kinds['Camera']; item: FileToSend }
  | { type: Kinds['Gallery']; item: File }
  | { type: Kinds['Documents']; item: File }
  | { type: Kinds['Properties']; item: Property }
  | { type: Kinds['Contacts']; item: FoundContact };

/** The result of the camera and of the preview. */
export interface FileToSend {
  file: File;
  description: string;
}

/** Media types that can be sent, and the type of their message. */
export const FILE_KINDS: Partial<Record<string, ChatMessageType>> = {
  'application/pdf': 'document',
  'image/jpeg': 'image',
  'image/gif': 'image',
  'image/png': 'image',
  // Photos of the browser's camera.
  'image/octet-stream': 'image',
  'video/mp4': 'video',
};

/** Undefined for documents. */
export function multimediaTypeOf({ type }: File): ChatMultimediaTypeEnum | undefined {
  const kind = FILE_KINDS[type];
  return kind === 'image' || kind === 'video' ? ChatMultimediaTypeEnum[kind] : undefined;
}

export interface TextEdit {
  content: string;
  cursor: number;
}

export function insertAt({ content, cursor }: TextEdit, text: string): TextEdit {
  const before = content.slice(0, cursor) + text;
  return { content: before + content.slice(cursor), cursor: before.length };
}

/** Deletes a whole character, so that no half of an emoji remains. */
export function eraseAt({ content, cursor }: TextEdit): TextEdit {
  const before = [...content.slice(0, cursor)].slice(0, -1).join('');
  return { content: before + content.slice(cursor), cursor: before.length };
}
