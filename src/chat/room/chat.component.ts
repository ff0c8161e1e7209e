import {
  afterNextRender,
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
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, of } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { getAccountType } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { PopoverItemsComponent } from '#widgets/popovers/popover-items.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { SearchBoxComponent } from '#widgets/search/search-box.component';
import type { ChatMessage, NewChatMessage } from '../chat-message';
import { ChatService } from '../chat.service';
import { ChatComposeComponent } from '../compose/chat-compose.component';
import { nameOf } from '../list/people';
import { ChatItems } from '../messages/chat-items.service';
import { ViewMessageComponent } from '../messages/view-message.component';
import { groupByDay, mergePage, nearDay, userDateLastView } from './room-rules';

/** Within so many pixels an end of the messages counts as reached. */
const NEAR = 120;

/** One conversation. Its newest page is live; older ones come when the reader reaches the top. */
@Component({
  selector: 'chat',
  imports: [
    ChatComposeComponent,
    ItemEmptyMessageComponent,
    ProfileImageComponent,
    SearchBoxComponent,
    TranslatePipe,
    ViewMessageComponent,
  ],
  providers: [ChatItems],
  templateUrl: './chat.component.html',
  styleUrl: './chat.component.css',
})
export class ChatComponent {
  readonly userId = input.required<string>();
  readonly roomId = input.required<string>();
  readonly prepared = input<NewChatMessage>();
  readonly onCloseChat = output();

  readonly #chat = inject(ChatService);
  readonly #users = inject(CurrentUserService);
  readonly #navigation = inject(Navigation);
  readonly #texts = inject(TranslateUtils);
  readonly #dates = inject(Dates);
  readonly #injector = inject(Injector);
  private readonly content = viewChild.required<ElementRef<HTMLElement>>('content');
  private readonly searchBox = viewChild(SearchBoxComponent);
  readonly #peer = rxResource({
    params: () => this.userId(),
    stream: ({ params }) => this.#users.getProfileById(params).pipe(catchError(() => of(undefined))),
  });
  readonly #messages = signal<readonly ChatMessage[]>([]);
  #finishedCursor = false;
  #indexSearchText = 0;

  protected readonly user = this.#users.user;
  protected readonly userToTalk = this.#peer.value;
  protected readonly name = computed(() => nameOf(this.userToTalk()));
  protected readonly messageGrouped = computed(() => groupByDay(this.#messages()));
  protected readonly state = signal<'loading' | 'failed' | 'read'>('loading');
  protected readonly atBottom = signal(true);
  protected readonly showSearchText = signal(false);
  protected readonly searchText = signal('');
  protected readonly lastSeen = computed(() =>
    userDateLastView(
      this.userToTalk()?.lastView,
      new Date(),
      (key) => this.#texts.getTranslation(key),
      (date, pattern) => this.#dates.format(date, pattern),
    ),
  );

  constructor() {
    effect((onCleanup) => {
      const [roomId, userId] = [this.roomId(), this.userId()];
      untracked(() => {
        this.closeSearch();
        this.#messages.set([]);
        this.atBottom.set(true);
        this.#finishedCursor = false;
        this.getMessages();
        this.#chat.getMessagesNotSeen(roomId, userId).subscribe({ error: () => undefined });
      });
      onCleanup(() => this.#chat.stopMessageEventListener());
    });
    // Pictures that arrive and a growing composer must not push the newest message out of view.
    const sizes = new ResizeObserver(() => this.atBottom() && !this.showSearchText() && this.scrollToBottom());
    afterNextRender(() =>
      [this.content().nativeElement, this.content().nativeElement.firstElementChild!].forEach((one) =>
        sizes.observe(one),
      ),
    );
    inject(DestroyRef).onDestroy(() => sizes.disconnect());
  }

  /** Asks for the page before the oldest loaded message; for the newest while there is none. */
  protected getMessages(): void {
    const cursor = this.#messages()[0]?.date;
    let first = true;
    this.state.set('loading');
    this.#chat.getMessages(this.roomId(), cursor).subscribe({
      next: ({ message_list, message_count }) => {
        if (first) {
          this.state.set('read');
          if (cursor) this.#keepPlace();
          this.#finishedCursor = !message_count;
          first = false;
        }
        this.#messages.update((loaded) => mergePage(loaded, message_list, cursor));
      },
      error: () => this.state.set('failed'),
    });
  }

  protected scrolled(): void {
    const { scrollTop, scrollHeight, clientHeight } = this.content().nativeElement;
    this.atBottom.set(scrollHeight - scrollTop - clientHeight < NEAR);
    if (scrollTop < NEAR && !this.#finishedCursor && this.state() === 'read' && this.#messages().length)
      this.getMessages();
  }

  protected scrollToBottom(): void {
    const area = this.content().nativeElement;
    area.scrollTop = area.scrollHeight;
    this.atBottom.set(true);
  }

  protected transformDate(date: string): string {
    const day = nearDay(new Date(date), new Date());
    return day ? this.#texts.getTranslation(day) : this.#dates.format(date, 'dd/MM/yyyy');
  }

  protected search(text: string): void {
    this.searchText.set(text);
    this.#indexSearchText = 0;
    this.#afterDrawing(() => this.focusSearchText());
  }

  /** Steps to an older match, or with -1 to a newer one. */
  protected focusSearchText(step = 0): void {
    const matches = [...this.content().nativeElement.querySelectorAll('.highlight-text')].reverse();
    if (matches[this.#indexSearchText + step]) this.#indexSearchText += step;
    matches.forEach((match, i) => match.classList.toggle('highlight-select', i === this.#indexSearchText));
    matches[this.#indexSearchText]?.scrollIntoView({ block: 'center' });
  }

  protected closeSearch(): void {
    this.showSearchText.set(false);
    this.searchText.set('');
  }

  protected async showSubmenu(event: MouseEvent): Promise<void> {
    const nickname = this.userToTalk()?.nickname;
    const page = getAccountType(this.user()?.profile) === 'saas' ? 'show_user_page' : 'show_realtors_page';
    const items = [...(nickname && this.#navigation.has('user-profile') ? [{ name: page }] : []), { name: 'search' }];
    const chosen = await this.#navigation.openPopover(PopoverItemsComponent, { items }, { event });
    if (!chosen) return;
    if (chosen.name === page) void this.#navigation.push('user-profile', { nickname });
    else if (this.showSearchText()) this.closeSearch();
    else {
      this.showSearchText.set(true);
      this.#afterDrawing(() => this.searchBox()?.focus());
    }
  }

  #keepPlace(): void {
    const area = this.content().nativeElement;
    const fromEnd = area.scrollHeight - area.scrollTop;
    this.#afterDrawing(() => (area.scrollTop = area.scrollHeight - fromEnd));
  }

  #afterDrawing(work: () => unknown): void {
    afterNextRender(() => void work(), { injector: this.#injector });
  }
}
