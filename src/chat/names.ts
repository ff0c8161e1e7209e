import type { NewChatMessage } from './chat-message';

declare module '#core/navigation/names' {
  interface Screens {
    chats: Opens<{ userId?: string; roomId?: string; message?: NewChatMessage }>;
  }
}
