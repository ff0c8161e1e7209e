import { inject, Injectable } from '@angular/core';
import { filter, firstValueFrom, map, type Observable } from 'rxjs';
import { readChoice, writeChoice } from '#core/choices/local-choices';
import { currentPushToken } from '#core/choices/shared-choices';
import type { BackgroundWork } from '#core/navigation/area';
import { SERVER_TIME } from '#platform/documents/document-store';
import { Identity } from '#platform/identity/identity';
import { DevicePush } from '#platform/push/device-push';
import type { PushPayload } from '#platform/push/push';
import { PushNotificationService } from './push-notification.service';
import { PushRouter } from './push-router.service';

/** An answer that was typed into the system's notification of a chat message. */
export interface ChatReply {
  roomId: string;
  userTo: string;
  message: { userFrom: string; content: string; seen: false; date: typeof SERVER_TIME; status: 'sended'; type: 'text' };
}

/**
 * Lets the server reach this device while somebody is signed in, and opens the messages that are
 * tapped. It begins once for each sign-in and holds for all agencies of the user.
 */
@Injectable({ providedIn: 'root' })
export class PushRegistration implements BackgroundWork {
  readonly #push = inject(DevicePush);
  readonly #service = inject(PushNotificationService);
  readonly #router = inject(PushRouter);
  readonly #identity = inject(Identity);
  #startedFor = '';

  /** The team chat sends them. */
  readonly replies: Observable<ChatReply> = this.#push.replies.pipe(map(toChatReply));

  constructor() {
    this.#push.messages.subscribe((message) => void this.#router.showPushNotification(message));
    // However a session ends, its messages must not reach whoever uses the device next.
    this.#identity.authState.pipe(filter((user) => !user)).subscribe(() => {
      this.#startedFor = '';
      void this.#push.stop().catch(() => undefined);
    });
  }

  start({ uid }: { uid: string }): (signingOut?: boolean) => void {
    if (this.#startedFor !== uid) {
      this.#startedFor = uid;
      // Without push the client works on; nobody needs to be told.
      void this.savePushNotificationToken(uid).catch(() => undefined);
    }
    return (signingOut) => {
      if (signingOut) this.revokePushToken();
    };
  }

  async savePushNotificationToken(uid: string): Promise<void> {
    const token = await this.#push.start(this.#service.getOptions());
    if (!token || this.#identity.currentUser?.uid !== uid) return;
    writeChoice(currentPushToken, token);
    await firstValueFrom(this.#service.saveToken(token));
  }

  /** Withdraws the device while the server still knows who asks. */
  revokePushToken(): void {
    const token = readChoice(currentPushToken);
    if (!token) return;
    writeChoice(currentPushToken, '');
    this.#service.revokeToken(token).subscribe({ error: () => undefined });
  }
}

function toChatReply({ user_from = '', room_id = '', inlineReply = '' }: PushPayload): ChatReply {
  return {
    roomId: room_id,
    userTo: user_from,
    message: {
      userFrom: user_from,
      content: inlineReply,
      seen: false,
      date: SERVER_TIME,
      status: 'sended',
      type: 'text',
    },
  };
}
