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

/** The user's reply to a chat message, typed into the system's notification. */
export interface ChatReply {
  roomId: string;
  userTo: string;
  message: { userFrom: string; content: string; seen: false; date: typeof SERVER_TIME; status: 'sended'; type: 'text' };
}

/**
 * Registers this device for pushes while a user is signed in, and opens the messages that the user taps. Starts once
 * per sign-in, for all agencies of the user.
 */
@Injectable({ providedIn: 'root' })
export class PushRegistration implements BackgroundWork {
  readonly #push = inject(DevicePush);
  readonly #service = inject(PushNotificationService);
  readonly #router = inject(PushRouter);
  readonly #identity = inject(Identity);
  #startedFor = '';

  /** The chat sends these. */
  readonly replies: Observable<ChatReply> = this.#push.replies.pipe(map(toChatReply));

  constructor() {
    this.#push.messages.subscribe((message) => void this.#router.showPushNotification(message));
    // After the session ends for any reason, the next user of the device must not get these messages.
    this.#identity.authState.pipe(filter((user) => !user)).subscribe(() => {
      this.#startedFor = '';
      void this.#push.stop().catch(() => undefined);
    });
  }

  start({ uid }: { uid: string }): (signingOut?: boolean) => void {
    if (this.#startedFor !== uid) {
      this.#startedFor = uid;
      // The app works without push, so this may fail silently.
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

  /** Unregisters the device. Call it before the user is signed out, because the request needs the token. */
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
