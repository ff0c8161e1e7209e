import type { ChatMessageType } from '../chat-message';

export const FILE_KINDS: Partial<Record<string, ChatMessageType>> = {
  'application/pdf': 'document',
  'image/jpeg': 'image',
  'image/gif': 'image',
  'image/png': 'image',
  'video/mp4': 'video',
};

/** What the photo page and the preview hand back. */
export interface FileToSend {
  file: File;
  description: string;
}
