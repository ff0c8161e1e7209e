import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { DocumentStore, SERVER_TIME } from '#platform/documents/document-store';
import { type ChatMessage, readMessagePath } from './chat-message';
import type { ChatRoom } from './chat-room';

export type CompleteMessage = Pick<ChatMessage, 'content' | 'status' | 'messagePath'>;

const RETRIES = 3;

/**
 * Updates the last message and the unseen counts of a room. If both members send at the same time, the store refuses
 * the second update, which is then repeated with the new data.
 */
@Injectable({ providedIn: 'root' })
export class RoomUpdates {
  readonly #store = inject(DocumentStore);
  /** Runs one update after the other, to keep the order of quick messages. */
  #queue = Promise.resolve();
  /** Shared by all rooms. A success restores all attempts. */
  #retries = RETRIES;

  add(message: CompleteMessage, roomId: string, userTo: string, kind: string): Promise<void> {
    return (this.#queue = this.#queue.then(() => this.#update(message, roomId, userTo, kind)));
  }

  async #update(message: CompleteMessage, roomId: string, userTo: string, kind: string): Promise<void> {
    try {
      const room = await firstValueFrom(this.#store.document<ChatRoom>('chatUser', roomId));
      const { messageId } = readMessagePath(message.messagePath ?? '');
      // After a lost connection, the first attempt may have been stored.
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
