/*
 * Loads the user's rooms as a resource and shows them in a long list, narrowed by the search text
 * and sorted newest first. Typing changes only `text`, so the filter runs locally; the search
 * button reloads the rooms. Opening a row emits the ids of the user and the room and leaves the
 * choice to the parent, which passes the open room back in as `openRoom`. The parent also calls
 * `searchUser` on this component with an e-mail address, so the component must stay alive while
 * the parent shows its user search.
 */
import { Component, computed, DestroyRef, inject, input, output, signal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import { NoticeService } from '#core/notices/notice.service';
import { CurrentUserService } from '#core/user/current-user.service';
import { getMessageTimeFormat } from '#core/utils/app-utils';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { AddButtonComponent } from '#widgets/list-pane/add-button.component';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { LongListComponent } from '#widgets/lists/long-list.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { SearchBoxComponent } from '#widgets/search/search-box.component';
import type { ChatRoom } from '../chat-room';
import { ChatService } from '../chat.service';
import { isCalled, nameOf } from './people';

/**
 * Types of a last message that a row shows as an icon with a translated label. A type without an
 * entry, or no type at all, falls through to the plain `lastMessage` text, so a new kind of
 * attachment needs an entry here to get its icon.
 */
const KINDS: Partial<Record<string, { icon: string; label: string }>> = {
  image: { icon: 'camera_alt', label: 'photo' },
  person: { icon: 'person', label: 'contact' },
  lead: { icon: 'person', label: 'contact' },
  organization: { icon: 'domain', label: 'contact' },
  deal: { icon: 'monetization_on', label: 'deal' },
  property: { icon: 'home', label: 'property' },
  document: { icon: 'description', label: 'file' },
  video: { icon: 'videocam', label: 'video' },
};

/** The user's rooms, sorted by their latest message. */
@Component({
  selector: 'chats-list',
  imports: [
    AddButtonComponent,
    ItemEmptyMessageComponent,
    ListRowDirective,
    LongListComponent,
    PageHeaderComponent,
    ProfileImageComponent,
    SearchBoxComponent,
    TranslatePipe,
  ],
  template: `
    <page-header [title]="'crewTalk' | translate">
      <add-button [options]="newChat" (chosen)="showSearchUser.emit(true)" />
    </page-header>
    <search-box
      permanent
      withButton
      hint="chat_search_rooms"
      [text]="text()"
      [loading]="rooms.isLoading()"
      (typed)="text.set($event)"
      (cleared)="text.set('')"
      (searched)="rooms.reload()"
    />
    <long-list
      [label]="'crewTalk' | translate"
      [rows]="rows()"
      [key]="keyOf"
      [openRow]="openRoom()"
      (opened)="afterChatRoomSelected.emit({ userId: $event.user?.uid ?? '', roomId: $event.chatId })"
    >
      <div *listRow="let room of rows()" class="room" [class.unseen]="room.messagesNotSeenCount?.[uid()]">
        <profile-image [profileImageUrl]="room.user?.profile_image_url" [letterProfileImage]="nameOf(room.user)" />
        <div>
          <span class="line"
            ><b class="words">{{ nameOf(room.user) }}</b
            ><time>{{ when(room) }}</time></span
          >
          <span class="line">
            @if (kinds[room.lastMessageType ?? '']; as kind) {
              <i class="icon" aria-hidden="true">{{ kind.icon }}</i><span class="words">{{
                kind.label | translate
              }}</span>
            } @else {
              <span class="words">{{ room.lastMessage }}</span>
            }
            @if (room.messagesNotSeenCount?.[uid()]; as count) {
              <span class="count">{{ count }}</span>
            }
          </span>
        </div>
      </div>
      <item-empty-message
        whenEmpty
        [icon]="rooms.error() ? 'cloud_off' : 'forum'"
        [message]="rooms.error() ? 'chat_load_error' : text() ? 'not_found' : 'chat_none_yet'"
      />
      @if (rooms.error()) {
        <button whenEmpty type="button" class="button" (click)="rooms.reload()">{{ 'try_again' | translate }}</button>
      }
    </long-list>
  `,
  styleUrl: './rooms.css',
})
export class ChatsListComponent {
  readonly openRoom = input<string>();
  readonly afterChatRoomSelected = output<{ userId: string; roomId: string }>();
  readonly showSearchUser = output<boolean>();

  readonly #chat = inject(ChatService);
  readonly #notices = inject(NoticeService);
  readonly #users = inject(CurrentUserService);
  readonly #life = inject(DestroyRef);
  readonly #dates = inject(Dates);
  readonly #hourFormat = getMessageTimeFormat();
  /**
   * Number of the latest `searchUser` call. A call that finds a higher number here after its
   * awaits has been overtaken.
   */
  #turn = 0;
  protected readonly uid = computed(() => this.#users.user()?.uid ?? '');
  protected readonly kinds = KINDS;
  protected readonly nameOf = nameOf;
  protected readonly newChat = [{ name: 'conversation', icon: 'chat' }];
  protected readonly keyOf = (room: ChatRoom): string => room.chatId;
  protected readonly text = signal('');
  protected readonly rooms = rxResource({ stream: () => this.#chat.getChatList() });
  /**
   * Stays undefined until the first value arrives and is an empty list on error. The error is
   * checked first because reading `value()` of a failed resource throws. `filter` makes a new
   * array, so `sort` leaves the resource's own value in its order. Dates compare as text,
   * descending: '2024-05-02' comes before '2024-05-01', and rooms without a date go last.
   */
  protected readonly rows = computed(() =>
    (this.rooms.error() ? [] : this.rooms.value())
      ?.filter(({ user }) => isCalled(user, this.text()))
      .sort((a, b) => (b.date ?? '').localeCompare(a.date ?? '')),
  );

  /** Opens the room with a user. Creates it if there is none. */
  async searchUser(email: string): Promise<void> {
    // Both are read before the first await, to be compared afterwards. If call 1 is still waiting
    // when call 2 starts, `#turn` is 2, so call 1 neither opens its room nor reports an error.
    const [turn, open] = [++this.#turn, this.openRoom()];
    // The user may have chosen another person or room in the meantime.
    const isWanted = (): boolean => turn === this.#turn && open === this.openRoom() && !this.#life.destroyed;
    try {
      const { uid: userId } = await firstValueFrom(this.#users.getProfileByEmail(email));
      const roomId = await this.#chat.createChatUser({ [this.uid()]: true, [userId]: true });
      // Emitting on an output of a destroyed component throws, so this check has to come before
      // the emits.
      if (!isWanted()) return;
      // A filter left in the box could hide the row of the room that opens now.
      this.text.set('');
      this.showSearchUser.emit(false);
      this.afterChatRoomSelected.emit({ userId, roomId });
    } catch {
      if (isWanted()) this.#notices.error('chat_open_error');
    }
  }

  /**
   * Gives the hour for a message of today and the date for others. The calendar days are compared,
   * not the time that has passed: at 00:01 a message from 23:59 already shows its date.
   */
  protected when({ date }: ChatRoom): string {
    const isToday = this.#dates.format(date, 'yyyy-MM-dd') === this.#dates.today();
    return this.#dates.format(date, isToday ? this.#hourFormat : 'dd/MM/yy');
  }
}
