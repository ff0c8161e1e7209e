import type { Observable } from 'rxjs';

/** The hosted support chat: a widget of its own that floats over the page. */
export abstract class SupportChat {
  /** Turns true once the widget answers; stays false where no chat is configured. */
  abstract readonly ready: Observable<boolean>;
  abstract readonly unreadCount: Observable<number>;
  /** Starts the widget for a visitor, and once more for a signed-in user with their token and phone. */
  abstract start(user?: { token: string; phone?: string }): void;
  abstract setUser(user: { email: string; nickname: string }): void;
  abstract setCompany(
    name: string,
    company: { url?: string; employment?: [string, string]; geolocation?: [string, string] },
  ): void;
  /** Facts that the support sees beside the conversation. */
  abstract setSessionData(data: [key: string, value: string][]): void;
  abstract setSegments(segments: string[]): void;
  /** Opens the chat, or closes and hides it when it is open. */
  abstract toggle(): void;
  abstract hide(): void;
  abstract readonly visible: boolean;
  /** Forgets the person who was signed in. */
  abstract reset(): void;
}
