import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { DocumentStore, SERVER_TIME } from '#platform/documents/document-store';
import { type ChatMessage, readMessagePath } from './chat-message';
import type { ChatRoom } from './chat-room';

export type CompleteMessage = Pick<ChatMessage, 'content' | 'status' | 'messagePath'>;

const RETRIES = 3;

/**
 * Keeps a room's last message and what its members haven't seen. The store refuses an update that
 * another one has overtaken; it is made again from what stands there then.
 */
@Injectable({ providedIn: 'root' })
export class RoomUpdates {
  readonly #store = inject(DocumentStore);
  /** One after the other, so that quick messages don't overtake each other. */
  #queue = Promise.resolve();
  /** Shared by all rooms, and full again after each success. */
  #retries = RETRIES;

  add(message: CompleteMessage, roomId: string, userTo: string, kind: string): Promise<void> {
    return (this.#queue = this.#queue.then(() => this.#update(message, roomId, userTo, kind)));
  }

  async #update(message: CompleteMessage, roomId: string, userTo: string, kind: string): Promise<void> {
    try {
      const room = await firstValueFrom(this.#store.document<ChatRoom>('chatUser', roomId));
      const { messageId } = readMessagePath(message.messagePath ?? '');
      // After a break the first attempt may have arrived all the same.
      if (room?.lastMessageId !== messageId && room?.previousMessageId !== messageId)
        await this.#store.update('chatUser', roomId, {
          lastMessage: message.content,
          date: SERVER_TIME,
          lastMessageType: kind,
          lastMessageStatus: message.status,
          lastMessageId: messageId,
          previousMessageId: room?.lastMessageId ?? '',
          messagesNotSeenCount: { [userTo]: (room?.messagesNotSeenCount?.[userTo] ?? 0) + 1 },
        });
      this.#retries = RETRIES;
    } catch {
      if (this.#retries === 0) return;
      this.#retries--;
      await this.#update(message, roomId, userTo, kind);
    }
  }
}
