/*
 * Keeps one unsent message for each user and room in a signal, and asks to hold back reloads while
 * a draft has text.
 */
import { inject, Injectable, signal } from '@angular/core';
import { keepFromReload } from '#core/environment/reload-for-code';
import { CurrentUserService } from '#core/user/current-user.service';
import { newChatMessage, type NewChatMessage } from '../chat-message';

/**
 * Shared by rooms without a draft, so it must not be changed in place.
 */
const EMPTY = newChatMessage();

/** Unsent messages by user and room. They are kept until the app is closed. */
@Injectable({ providedIn: 'root' })
export class ChatDrafts {
  readonly #user = inject(CurrentUserService).user;
  readonly #drafts = signal<Partial<Record<string, NewChatMessage>>>({});

  constructor() {
    keepFromReload(() => Object.values(this.#drafts()).some((draft) => !!draft?.content.trim()));
  }

  of(roomId: string): NewChatMessage {
    return this.#drafts()[this.#keyOf(roomId)] ?? EMPTY;
  }

  keep(roomId: string, draft = EMPTY): void {
    this.#drafts.update((drafts) => ({ ...drafts, [this.#keyOf(roomId)]: draft }));
  }

  /**
   * The user is part of the key, so two accounts don't see each other's drafts.
   */
  #keyOf(roomId: string): string {
    return `${this.#user()?.uid} ${roomId}`;
  }
}
