import { inject, Injectable } from '@angular/core';
import { map } from 'rxjs';
import { MenuCounters } from '#core/counters/menu-counters.service';
import type { BackgroundWork } from '#core/navigation/area';
import { PushRegistration } from '#core/push/push-registration.service';
import { ChatService } from './chat.service';

/** The badge of the team chat, and the answers that are typed into the system's notifications. */
@Injectable({ providedIn: 'root' })
export class ChatBackground implements BackgroundWork {
  readonly #chat = inject(ChatService);
  readonly #counters = inject(MenuCounters);
  readonly #replies = inject(PushRegistration).replies;

  start(): () => void {
    const endCounter = this.#counters.follow('crewTalk', this.#chat.getMessagesNotSeenCount().pipe(map(Number)));
    const replies = this.#replies.subscribe(
      ({ message, roomId, userTo }) => void this.#chat.sendMessage(message, roomId, userTo).catch(() => undefined),
    );
    return () => {
      endCounter();
      replies.unsubscribe();
    };
  }
}
