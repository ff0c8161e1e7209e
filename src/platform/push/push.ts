import type { Observable } from 'rxjs';

/** What a message carries for the client. The system shows its title and body. */
export interface PushPayload {
  title?: string;
  body?: string;
  /** The person has tapped the message; one that arrives while the app is in front opens nothing. */
  open_page?: boolean;
  /** The kind of page that it points to. */
  url_client?: string;
  /** The agency that it belongs to. */
  database?: string;
  code?: string | number;
  contact_type?: string;
  deal_id?: string | number;
  db_id?: string | number;
  user_mail_key?: string;
  /** The sender and the room of a chat message. */
  user_from?: string;
  room_id?: string;
  /** What the person has typed into the system's reply field. */
  inlineReply?: string;
  /** Set by phones: the app was in front when the message came. */
  foreground?: boolean;
}

/** Messages that reach the device while the app is closed or behind others. */
export abstract class Push {
  /** Asks the person, then gives the token by which the server reaches this device; nothing where that can't be. */
  abstract start(options: object): Promise<string | undefined>;
  /** No message reaches the device until the next start. */
  abstract stop(): Promise<void>;
  /** The messages, once they are tapped. */
  abstract readonly messages: Observable<PushPayload>;
  /** Answers that were typed into a message. */
  abstract readonly replies: Observable<PushPayload>;
}
