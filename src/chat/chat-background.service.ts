/*
 * Connects two streams when started: the unseen count goes to the menu counters, and replies from
 * notifications go to the chat as messages, where a failed reply is dropped so that it doesn't end
 * the stream for later ones.
 */
import { inject, Injectable } from '@angular/core';
import { map, mergeMap } from 'rxjs';
import { MenuCounters } from '#core/counters/menu-counters.service';
import type { BackgroundWork } from '#core/navigation/area';
import { PushRegistration } from '#core/push/push-registration.service';
import { listen } from '#core/utils/listen';
import { ChatService } from './chat.service';

/** Updates the chat's count in the menu, and sends replies that the user types into notifications. */
@Injectable({ providedIn: 'root' })
export class ChatBackground implements BackgroundWork {
  readonly #chat = inject(ChatService);
  readonly #counters = inject(MenuCounters);
  readonly #replies = inject(PushRegistration).replies;

  /**
   * Call it after sign-in: the count belongs to the user of that moment, because the chat reads
   * the uid at once.
   */
  start(): () => void {
    return listen(
      this.#counters.follow('crewTalk', this.#chat.getMessagesNotSeenCount().pipe(map(Number))),
      this.#replies.pipe(
        mergeMap(({ message, roomId, userTo }) =>
          this.#chat.sendMessage(message, roomId, userTo).catch(() => undefined),
        ),
      ),
    );
  }
}
