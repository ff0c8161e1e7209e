import { inject, Injectable, Injector, signal } from '@angular/core';
import { firstValueFrom, type Observable } from 'rxjs';
import type { NewChatMessage } from '#chat/chat-message';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { CurrentUserService } from '#core/user/current-user.service';
import type { UserProfile } from '#core/user/user-profile';

/** Opens the page of a colleague or partner, or a chat with them. */
@Injectable({ providedIn: 'root' })
export class UserActions {
  readonly #users = inject(CurrentUserService);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #injector = inject(Injector);
  readonly #lookingUp = signal(false);

  /** True while a user is being looked up. Further taps do nothing. */
  readonly disableClick = this.#lookingUp.asReadonly();

  /** `found` gets the user's nickname, so that the caller needn't look it up again. */
  openUserPage(email: string, found?: (nickname: string) => void): Promise<void> {
    return this.#showUser(this.#users.getProfileByEmail(email), found);
  }

  openUserProfile(uid: string): Promise<void> {
    return this.#showUser(this.#users.getProfileById(uid));
  }

  /** With an empty `failure`, nothing is shown if the chat can't be opened. */
  openChat(email: string, failure?: string): Promise<void> {
    return this.#chat(this.#users.getProfileByEmail(email), undefined, failure);
  }

  /** The message is put into the chat's input field. Resolves when the user leaves the chat. */
  openNewChat(uid: string, message?: NewChatMessage): Promise<void> {
    return this.#chat(this.#users.getProfileById(uid), message);
  }

  async #showUser(profile: Observable<UserProfile>, found?: (nickname: string) => void): Promise<void> {
    const params = await this.#lookUp('user_not_found', async () => {
      const { uid, nickname } = await firstValueFrom(profile);
      // Without a nickname the page would show the signed-in user.
      if (!nickname && uid !== this.#users.user()?.uid) throw new Error('user_not_found');
      return { nickname };
    });
    if (params?.nickname) found?.(params.nickname);
    if (params && (await this.#navigation.makeRoom())) await this.#navigation.push('user-profile', params);
  }

  async #chat(profile: Observable<UserProfile>, message?: NewChatMessage, failure = 'chat_open_error'): Promise<void> {
    const room = await this.#lookUp(failure, async () => {
      const [{ uid }, { ChatService }] = await Promise.all([firstValueFrom(profile), import('#chat/chat.service')]);
      const members = { [this.#users.user()!.uid]: true, [uid]: true } as const;
      return { userId: uid, roomId: await this.#injector.get(ChatService).createChatUser(members) };
    });
    if (room && (await this.#navigation.makeRoom()))
      await this.#navigation.push('chats', { ...room, ...(message && { message }) });
  }

  async #lookUp<T>(failure: string, find: () => Promise<T>): Promise<T | undefined> {
    if (this.#lookingUp()) return undefined;
    this.#lookingUp.set(true);
    const page = this.#navigation.page();
    // Don't navigate if the user has opened another page meanwhile.
    const isStillHere = (): boolean => this.#navigation.page() === page;
    try {
      const found = await find();
      return isStillHere() ? found : undefined;
    } catch (error) {
      const unknown = error instanceof Error && error.message === 'user_not_found';
      if (failure && isStillHere()) this.#notices.error(unknown ? 'user_not_found' : failure);
      return undefined;
    } finally {
      this.#lookingUp.set(false);
    }
  }
}
