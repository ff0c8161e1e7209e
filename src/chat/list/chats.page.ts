/*
 * Puts the list of rooms beside the open room and holds the state that joins them. A choice in the
 * list goes through `openChatRoom` into `open`, which fills the details pane and is passed back to
 * the list. While `showSearchUser` is true the list is only hidden, not removed, because the
 * picked user is handed to its `searchUser`, which gets the room and then emits it as a choice.
 */
import { Component, inject, input, linkedSignal, signal } from '@angular/core';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { coverPageWhile } from '#core/navigation/cover-page';
import { CurrentUserService } from '#core/user/current-user.service';
import { SplitPageComponent } from '#widgets/lists/split-page.component';
import type { NewChatMessage } from '../chat-message';
import { ChatComponent } from '../room/chat.component';
import { ChatsListComponent } from './chats-list.component';
import { SearchUserComponent } from './search-user.component';

interface OpenRoom {
  userId: string;
  roomId: string;
}

/** The list of rooms and the open room. */
@Component({
  selector: 'chats-page',
  imports: [ChatComponent, ChatsListComponent, SearchUserComponent, SplitPageComponent],
  template: `
    <split-page emptyMessage="chat_not_selected" [list]="list" [details]="open() ? room : undefined" />
    <ng-template #list>
      <chats-list
        #rooms
        [style.display]="showSearchUser() ? 'none' : null"
        [openRoom]="open()?.roomId"
        (showSearchUser)="showSearchUser.set($event)"
        (afterChatRoomSelected)="openChatRoom($event)"
      />
      @if (showSearchUser()) {
        <search-user
          [title]="'new_chat'"
          [placeholder]="'search_chat'"
          [globalSearch]="true"
          [userLoggedEmail]="user()?.profile?.email ?? ''"
          (emitUser)="rooms.searchUser($event.email ?? '')"
          (onClose)="showSearchUser.set(false)"
        />
      }
    </ng-template>
    <ng-template #room>
      @if (open(); as one) {
        <chat [userId]="one.userId" [roomId]="one.roomId" [message]="message()" (onCloseChat)="chatClose()" />
      }
    </ng-template>
  `,
  styles: ':host { display: block; block-size: 100%; }',
})
export class ChatsPage {
  readonly userId = input<string>();
  readonly roomId = input<string>();
  /** A prepared message for the room. */
  readonly message = input<NewChatMessage>();

  protected readonly user = inject(CurrentUserService).user;
  protected readonly showSearchUser = signal(false);
  /**
   * Follows the inputs but can be overwritten by a choice. Both ids are needed: a `userId` alone
   * gives undefined. A change of either input discards the local choice.
   */
  protected readonly open = linkedSignal<OpenRoom | undefined>(() => {
    const [userId, roomId] = [this.userId(), this.roomId()];
    return userId && roomId ? { userId, roomId } : undefined;
  });

  /**
   * The second function empties `open`, which also makes the condition false.
   */
  constructor() {
    // On phones and tablets the room covers the list that it was chosen from.
    coverPageWhile(
      () => !!this.open() && !this.roomId() && screenType() !== ScreenType.desktop,
      () => this.chatClose(),
    );
  }

  /** A page that was opened for one room stays with it. */
  protected openChatRoom(chosen: OpenRoom): void {
    if (!this.roomId()) this.open.set(chosen);
  }

  /**
   * Leaves the inputs alone, so the room stays closed until one of them changes or `openChatRoom`
   * sets a new one.
   */
  protected chatClose(): void {
    this.open.set(undefined);
  }
}
