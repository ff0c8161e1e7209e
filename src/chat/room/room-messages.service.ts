import { computed, DestroyRef, inject, Injectable, signal } from '@angular/core';
import { animationFrameScheduler, interval, Subject, Subscription, takeWhile } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import type { Day } from '#core/dates/day';
import { readClock } from '#core/dates/instant';
import { type ChatMessage, readMessagePath } from '../chat-message';
import { ChatService } from '../chat.service';
import { groupByDay, leavesGap, mergePage } from './room-rules';

/** How many older messages are rendered per frame. A whole page at once would block scrolling. */
const SLICE = 15;

/**
 * The messages of the open room. All loaded pages get live updates. When the newest page changes, the older ones are
 * dropped unless the user may be reading them. Each open room has its own instance.
 */
@Injectable()
export class RoomMessages {
  readonly #chat = inject(ChatService);
  readonly #dates = inject(Dates);
  readonly #roomId = signal('');
  readonly #stored = signal<readonly ChatMessage[]>([]);
  /** How many of the oldest messages have loaded, but aren't rendered yet. */
  readonly #undrawn = signal(0);
  readonly #days = new Map<string, Day>();
  #pages = new Subscription();
  #older = new Subscription();
  #cursor?: string;

  readonly state = signal<'loading' | 'failed' | 'more' | 'whole'>('loading');
  keepsOlder = (): boolean => true;
  /** Emits before older messages are rendered above the others. */
  readonly grows = new Subject<void>();
  readonly messageGrouped = computed(() => {
    const stored = this.#stored().slice(this.#undrawn());
    const onTheirWay = this.#chat
      .onTheirWay()
      .filter(({ messagePath = '' }) => readMessagePath(messagePath).roomId === this.#roomId())
      .filter(({ messagePath }) => !stored.findLast((message) => message.messagePath === messagePath));
    return groupByDay([...stored, ...onTheirWay], (date) => this.#dayOf(date));
  });

  constructor() {
    inject(DestroyRef).onDestroy(() => this.#pages.unsubscribe());
  }

  open(roomId: string): void {
    this.#pages.unsubscribe();
    this.#pages = new Subscription();
    this.#pages.add(() => this.#older.unsubscribe());
    this.#older = new Subscription();
    this.#cursor = undefined;
    this.#days.clear();
    this.#roomId.set(roomId);
    this.#stored.set([]);
    this.#undrawn.set(0);
    this.getMessages();
  }

  /** Loads the next older page. The first call loads the newest. */
  getMessages(): void {
    const before = this.#cursor;
    let arrived = false;
    this.state.set('loading');
    (before ? this.#older : this.#pages).add(
      this.#chat.getMessages(this.#roomId(), before).subscribe({
        next: (page) => {
          if (!before && leavesGap(this.#stored(), page)) return this.open(this.#roomId());
          if (!arrived) {
            arrived = true;
            this.#cursor = page.cursor;
            if (before) this.#drawOlder(page.message_list.length);
            else this.#settle();
          } else if (!before && !this.keepsOlder()) this.#dropOlder(page.cursor);
          this.#stored.update((loaded) => mergePage(loaded, page, before));
        },
        error: () => this.state.set('failed'),
      }),
    );
  }

  #dropOlder(cursor = ''): void {
    this.#older.unsubscribe();
    this.#older = new Subscription();
    this.#cursor = cursor;
    this.#undrawn.set(0);
    this.#stored.update((loaded) => loaded.filter(({ date }) => date >= cursor));
    this.#settle();
  }

  #drawOlder(count: number): void {
    this.#undrawn.set(count);
    const frames = interval(0, animationFrameScheduler).pipe(takeWhile(() => this.#undrawn() > 0));
    this.#older.add(
      frames.subscribe({
        next: () => {
          this.grows.next();
          this.#undrawn.update((left) => Math.max(0, left - SLICE));
        },
        complete: () => this.#settle(),
      }),
    );
  }

  #settle(): void {
    this.state.set(this.#cursor ? 'more' : 'whole');
  }

  /** Days are cached, because converting to a time zone is too slow for all messages at each change. */
  #dayOf(date: string): Day {
    const day = this.#days.get(date) ?? readClock(date, this.#dates.style().timeZone)?.day;
    if (day) this.#days.set(date, day);
    return day ?? this.#dates.today();
  }
}
