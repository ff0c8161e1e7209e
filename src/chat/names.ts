import type { NewChatMessage } from './chat-message';
import type { FileToSend } from './compose/compose-rules';

declare module '#core/navigation/names' {
  interface Screens {
    ChatCameraPage: Opens<Record<never, never>, FileToSend>;
    /** A file to send, or the address of a sent picture. */
    ChatMultimediaPage: Opens<{ multimedia?: File; multimediaURL?: string }, FileToSend>;
    chats: Opens<{ userId?: string; roomId?: string; message?: NewChatMessage }>;
  }
}
