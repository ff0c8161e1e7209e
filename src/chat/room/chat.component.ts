import {
  afterNextRender,
  afterRenderEffect,
  Component,
  computed,
  DestroyRef,
  effect,
  type ElementRef,
  inject,
  Injector,
  input,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { rxResource, takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, of } from 'rxjs';
import { hasProperties } from '#core/agency/has-properties';
import { Dates } from '#core/dates/dates.service';
import type { Day } from '#core/dates/day';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { getAccountType } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { PopoverItemsComponent } from '#widgets/popovers/popover-items.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import type { NewChatMessage } from '../chat-message';
import { ChatService } from '../chat.service';
import { ChatAttachmentComponent } from '../compose/chat-attachment.component';
import { ChatComposeComponent } from '../compose/chat-compose.component';
import { nameOf } from '../list/people';
import { ChatItems } from '../messages/chat-items.service';
import { ViewMessageComponent } from '../messages/view-message.component';
import { RoomMessages } from './room-messages.service';
import { nearDay, userDateLastView } from './room-rules';
import { RoomSearchComponent } from './room-search.component';

/** Distance in pixels at which the user counts as being at the end of the messages. */
const NEAR = 80;

/** An open chat. New messages scroll into view unless the user has scrolled up. Older ones load at the top. */
@Component({
  selector: 'chat',
  imports: [
    ChatAttachmentComponent,
    ChatComposeComponent,
    ItemEmptyMessageComponent,
    ProfileImageComponent,
    RoomSearchComponent,
    TranslatePipe,
    ViewMessageComponent,
  ],
  providers: [ChatItems, RoomMessages],
  templateUrl: './chat.component.html',
  styleUrl: './chat.component.css',
})
export class ChatComponent {
  readonly userId = input.required<string>();
  readonly roomId = input.required<string>();
  /** A prepared message for the text field. */
  readonly message = input<NewChatMessage>();
  readonly onCloseChat = output();

  readonly #chat = inject(ChatService);
  readonly #users = inject(CurrentUserService);
  readonly #navigation = inject(Navigation);
  readonly #screen = inject(Screen);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  readonly #dates = inject(Dates);
  readonly #items = inject(ChatItems);
  readonly #injector = inject(Injector);
  private readonly content = viewChild.required<ElementRef<HTMLElement>>('content');
  readonly #peer = rxResource({
    params: () => this.userId(),
    stream: ({ params }) => this.#users.getProfileById(params).pipe(catchError(() => of(undefined))),
  });
  /** The last scroll position. */
  #top = 0;
  /** The path of the newest own message when the user sent another one, until that one is shown. */
  #ownBefore: string | undefined;
  /** Distance from the end. It stays the same while older messages are added above. */
  #fromEnd?: number;

  protected readonly room = inject(RoomMessages);
  protected readonly user = this.#users.user;
  protected readonly userToTalk = this.#peer.value;
  protected readonly accountType = computed(() => getAccountType(this.user()?.profile));
  protected readonly onDesktop = computed(() => screenType() === ScreenType.desktop);
  protected readonly name = computed(() => nameOf(this.userToTalk()));
  protected readonly atBottom = signal(true);
  protected readonly showSearchText = signal(false);
  protected readonly searchText = signal('');
  protected readonly lastSeen = computed(() =>
    userDateLastView(this.userToTalk()?.lastView, new Date(), {
      say: (key) => this.#texts.getTranslation(key),
      format: (date, pattern) => this.#dates.format(date, pattern),
      hourFormat: this.#items.dateformatHour,
    }),
  );
  protected readonly days = computed(() =>
    this.room.messageGrouped().map((group) => ({ ...group, label: this.#transformDate(group.date) })),
  );

  constructor() {
    this.room.keepsOlder = () => !this.atBottom() || this.showSearchText();
    effect(() => {
      const roomId = this.roomId();
      untracked(() => {
        this.#closeSearch();
        this.#ownBefore = undefined;
        this.atBottom.set(true);
        this.room.open(roomId);
      });
    });
    effect((onCleanup) => {
      // Another page is open above the room, so the user doesn't see new messages.
      if (this.#navigation.page()?.screen !== this.#screen) return;
      const seeing = this.#chat.getMessagesNotSeen(this.roomId(), this.userId()).subscribe({ error: () => undefined });
      onCleanup(() => seeing.unsubscribe());
    });
    // The first page of messages may be too short to scroll.
    afterRenderEffect(() => this.room.state() === 'more' && untracked(() => this.#resizeContent()));
    // During a search, new messages don't scroll into view, except those that the user sends.
    afterRenderEffect(() => {
      const own = this.#newestOwn();
      if (this.#ownBefore === undefined || own === this.#ownBefore) return;
      this.#ownBefore = undefined;
      untracked(() => this.scrollToBottom());
    });
    this.room.grows.pipe(takeUntilDestroyed()).subscribe(() => this.#keepPlace());
    // Keep the newest message visible when messages arrive, and when the text field or keyboard grows.
    const sizes = new ResizeObserver(() => this.#resizeContent());
    afterNextRender(() => {
      const area = this.content().nativeElement;
      sizes.observe(area);
      sizes.observe(area.firstElementChild!);
      // Not in the template, because each event there starts a change detection.
      area.addEventListener('scroll', () => this.#scrolled(), { passive: true });
    });
    inject(DestroyRef).onDestroy(() => sizes.disconnect());
  }

  protected scrollToBottom(): void {
    const area = this.content().nativeElement;
    area.scrollTop = area.scrollHeight;
    this.#top = area.scrollTop;
    this.atBottom.set(true);
  }

  protected sent(): void {
    this.#ownBefore = this.#newestOwn();
    this.scrollToBottom();
  }

  protected toggleSearchText(): void {
    if (this.showSearchText()) this.#closeSearch();
    else this.showSearchText.set(true);
  }

  protected async showSubmenu(event: MouseEvent): Promise<void> {
    const page = hasProperties(this.accountType()) ? 'show_realtors_page' : 'show_user_page';
    const items = [{ name: page }, { name: 'search' }];
    const chosen = await this.#navigation.openPopover(PopoverItemsComponent, { items }, { event });
    if (chosen?.name === page) this.#showRealtorsPage();
    else if (chosen) this.toggleSearchText();
  }

  #showRealtorsPage(): void {
    const nickname = this.userToTalk()?.nickname;
    // Without a nickname the page would show the signed-in user.
    if (nickname) void this.#navigation.push('user-profile', { nickname });
    else this.#notices.error('user_not_found');
  }

  #newestOwn(): string {
    const messages = this.room.messageGrouped().flatMap((day) => day.messages);
    return messages.findLast(({ userFrom }) => userFrom === this.user()?.uid)?.messagePath ?? '';
  }

  #closeSearch(): void {
    this.showSearchText.set(false);
    this.searchText.set('');
  }

  #transformDate(day: Day): string {
    const near = nearDay(day, this.#dates.today());
    return near ? this.#texts.getTranslation(near) : this.#dates.format(day, 'EEE, dd/MM/yyyy');
  }

  #resizeContent(): void {
    if (this.atBottom() && !this.searchText()) this.scrollToBottom();
    else this.atBottom.set(this.#isAtEnd());
    this.#doInfinite();
  }

  /** Only scrolling up leaves the newest message. New messages increase the distance from the end without scrolling. */
  #scrolled(): void {
    const { scrollTop } = this.content().nativeElement;
    if (this.#isAtEnd()) this.atBottom.set(true);
    else if (scrollTop < this.#top) this.atBottom.set(false);
    this.#top = scrollTop;
    this.#doInfinite();
  }

  #isAtEnd(): boolean {
    const { scrollTop, scrollHeight, clientHeight } = this.content().nativeElement;
    return scrollHeight - scrollTop - clientHeight < NEAR;
  }

  #doInfinite(): void {
    const { scrollTop, clientHeight } = this.content().nativeElement;
    if (clientHeight && scrollTop < NEAR && this.room.state() === 'more') this.room.getMessages();
  }

  #keepPlace(): void {
    if (this.#fromEnd !== undefined) return;
    const area = this.content().nativeElement;
    this.#fromEnd = area.scrollHeight - area.scrollTop;
    afterNextRender(
      () => {
        area.scrollTop = area.scrollHeight - this.#fromEnd!;
        this.#fromEnd = undefined;
      },
      { injector: this.#injector },
    );
  }
}
