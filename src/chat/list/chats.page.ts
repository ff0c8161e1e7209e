import { Component, computed, inject, input, signal } from '@angular/core';
import { CurrentUserService } from '#core/user/current-user.service';
import { SplitPageComponent } from '#widgets/lists/split-page.component';
import type { NewChatMessage } from '../chat-message';
import { ChatComponent } from '../room/chat.component';
import { ChatsListComponent } from './chats-list.component';
import { SearchUserComponent } from './search-user.component';

/** The list of rooms and the open room. */
@Component({
  selector: 'chats-page',
  imports: [ChatComponent, ChatsListComponent, SearchUserComponent, SplitPageComponent],
  template: `
    <split-page #panes emptyMessage="chat_not_selected" [list]="list" [details]="chatOpened() ? room : undefined" />
    <ng-template #list>
      <chats-list
        #rooms
        [style.display]="showSearchUser() ? 'none' : null"
        [openRoom]="roomId()"
        (showSearchUser)="showSearchUser.set($event)"
        (afterChatRoomSelected)="panes.open({ userId: $event.userId, roomId: $event.roomId, message: undefined })"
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
      <chat
        [userId]="userId() ?? ''"
        [roomId]="roomId() ?? ''"
        [message]="message()"
        (onCloseChat)="panes.close({ userId: undefined, roomId: undefined, message: undefined })"
      />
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
  protected readonly chatOpened = computed(() => !!this.userId() && !!this.roomId());
}
