import type { Observable } from 'rxjs';

/** The data of a push message. The system shows `title` and `body`. */
export interface PushPayload {
  title?: string;
  body?: string;
  /** True when the user tapped the message. A message that arrives while the app is in front opens no page. */
  open_page?: boolean;
  /** The kind of page that the message opens. */
  url_client?: string;
  database?: string;
  code?: string | number;
  contact_type?: string;
  deal_id?: string | number;
  db_id?: string | number;
  user_mail_key?: string;
  /** The sender and the room of a chat message. */
  user_from?: string;
  room_id?: string;
  /** What the user typed into the reply field of the notification. */
  inlineReply?: string;
  /** Set on phones: whether the app was in front when the message arrived. */
  foreground?: boolean;
}

/** Push messages, which arrive even while the app is closed or in the background. */
export abstract class Push {
  /** Asks the user for permission. Resolves with the token for this device, or undefined where push isn't possible. */
  abstract start(options: object): Promise<string | undefined>;
  /** Stops the messages until the next `start`. */
  abstract stop(): Promise<void>;
  /** Emits the messages that the user taps. */
  abstract readonly messages: Observable<PushPayload>;
  /** Emits replies that the user typed into a notification. */
  abstract readonly replies: Observable<PushPayload>;
}
