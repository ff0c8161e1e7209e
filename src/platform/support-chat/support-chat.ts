import type { Observable } from 'rxjs';

/** The support chat: a widget that floats over the page. */
export abstract class SupportChat {
  /** True once the widget has loaded; stays false where no chat is configured. */
  abstract readonly ready: Observable<boolean>;
  abstract readonly unreadCount: Observable<number>;
  /** Starts the widget for a visitor. Call it again with the token and phone after a sign-in. */
  abstract start(user?: { token: string; phone?: string }): void;
  abstract setUser(user: { email: string; nickname: string }): void;
  abstract setCompany(
    name: string,
    company: { url?: string; employment?: [string, string]; geolocation?: [string, string] },
  ): void;
  /** Facts that the support staff see beside the conversation. */
  abstract setSessionData(data: [key: string, value: string][]): void;
  abstract setSegments(segments: string[]): void;
  /** Opens the chat, or closes and hides an open one. */
  abstract toggle(): void;
  abstract hide(): void;
  abstract readonly visible: boolean;
  /** Call it after a sign-out: the next visitor must not see the last user's conversation. */
  abstract reset(): void;
}
