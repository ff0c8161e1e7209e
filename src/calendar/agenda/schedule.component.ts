import {
  afterNextRender,
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  Injector,
  input,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { Dates } from '#core/dates/dates.service';
import { type Day, firstOfMonth, toDay } from '#core/dates/day';
import { NoticeService } from '#core/notices/notice.service';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { ListHeadingDirective, ListRowDirective } from '#widgets/lists/list-templates';
import { LongListComponent } from '#widgets/lists/long-list.component';
import { hourOf, toEntry } from '../calendar-entry';
import { CalendarItems } from '../calendar-items.service';
import { CalendarService } from '../calendar.service';
import { ReadFailureComponent } from '../read-failure.component';
import { AgendaPages } from './agenda-pages.service';
import { type AgendaRow, agendaRows } from './agenda-rows';

/** Reads the next page when fewer pixels than this are left to scroll. */
const AHEAD = 1200;

/** A user's items as one list, which reads earlier and later pages as the user scrolls. */
@Component({
  selector: 'schedule',
  imports: [
    ListHeadingDirective,
    ListRowDirective,
    LocalizedDatePipe,
    LongListComponent,
    ReadFailureComponent,
    TranslatePipe,
  ],
  templateUrl: './schedule.component.html',
  styleUrl: './schedule.component.css',
  providers: [AgendaPages],
})
export class ScheduleComponent {
  readonly userId = input.required<string>();
  /** The day to scroll to, as midnight on this device. A new Date object scrolls there again, also for the same day. */
  readonly showDate = input.required<Date>();
  /** Like `showDate`, but without a line for an empty day. Reads the list again from this day. */
  readonly scrollToDate = input<Date>();
  readonly showHolidays = input(false);
  /** The first day of the month at the top of the list. */
  readonly monthActive = output<Day>();
  readonly hideLoading = output<true>();

  readonly #dates = inject(Dates);
  readonly #items = inject(CalendarItems);
  readonly #notices = inject(NoticeService);
  readonly #injector = inject(Injector);
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly pages = inject(AgendaPages);
  protected readonly list = viewChild(LongListComponent);
  readonly #asked = signal<Day | undefined>(undefined);
  /** The day to scroll to when its page has been read. */
  #awaited: Day | undefined;
  #user = '';
  /** The key of the row at the top, or only its day. */
  #top = '';

  /** Computed again with each page, as a calendar may stay open overnight. */
  protected readonly today = computed(() => (this.pages.read(), this.#dates.today()));
  protected readonly hourOf = hourOf;
  protected readonly keyOf = (row: AgendaRow): string => row.key;
  protected readonly monthOf = (row: AgendaRow): Day => firstOfMonth(row.day);
  readonly #holidays = computed(() =>
    this.showHolidays() ? [...this.pages.holidays().values()].flat().map((holiday) => toEntry(holiday, 'UTC')) : [],
  );
  protected readonly rows = computed(() => {
    const read = this.pages.read();
    return read && agendaRows([...this.#holidays(), ...read.entries], read, this.#asked());
  });

  constructor() {
    effect(() => {
      const [user, day] = [this.userId(), toDay(this.showDate())];
      untracked(() => this.#show(user, day));
    });
    effect(() => {
      const date = this.scrollToDate();
      if (date) untracked(() => this.#scrollTo(toDay(date)));
    });
    this.pages.ended.subscribe((order) => {
      this.hideLoading.emit(true);
      if (this.pages.failed()) return this.#notices.error('calendar_events_get_error');
      // Earlier rows are added above. At scroll position 0 the browser would show them, so scroll back to the old first row.
      const first = order === 'desc' && !this.#scroller()?.scrollTop ? this.#top : undefined;
      this.#bringToTop(this.#awaited ?? first);
      this.#awaited = undefined;
    });
    inject(CalendarService)
      .changed.pipe(takeUntilDestroyed())
      .subscribe(() => this.reload());
    this.#host.addEventListener('scroll', () => this.#look(), { capture: true, passive: true });
  }

  /** Reads the items again, around the given day or else the row at the top. */
  reload(day = this.#awaited): void {
    this.#awaited = day;
    this.pages.start(this.#user, day ?? this.#top.slice(0, 10));
  }

  protected async viewEvent({ entry, nothing }: AgendaRow): Promise<void> {
    if (nothing) return this.#notices.show(nothing);
    if (entry?.key && (await this.#items.openDetails(entry.key))) this.#show(this.#user, this.#dates.today());
  }

  #isKnown(day: Day): boolean {
    const read = this.pages.read();
    return !!read && day >= read.from && day <= read.to;
  }

  #scrollTo(day: Day): void {
    if (!this.#isKnown(day)) return this.reload(day);
    this.#awaited = undefined;
    this.#bringToTop(day);
    this.pages.start(this.#user, day);
  }

  #show(user: string, day: Day): void {
    const isKnown = user === this.#user && !this.pages.busy && this.#isKnown(day);
    this.#user = user;
    this.#top = day;
    this.#asked.set(day);
    if (isKnown) this.#bringToTop(day);
    else this.reload(day);
  }

  #bringToTop(keyOrDay: string | undefined): void {
    const settle = (): void => {
      const rows = this.rows() ?? [];
      const row = keyOrDay && (rows.find(({ key }) => key === keyOrDay) ?? rows.find(({ day }) => day >= keyOrDay));
      if (row) this.list()?.bringToTop(row.key);
      requestAnimationFrame(() => this.#look());
    };
    afterNextRender(settle, { injector: this.#injector });
  }

  /** Emits the month at the top, and reads the next page when the user nears an end of the list. */
  #look(): void {
    const scroller = this.#scroller();
    if (!scroller?.clientHeight || !this.#host.isConnected || this.#awaited) return;
    const edge = scroller.querySelector('.heading')?.clientHeight ?? 0;
    const { top } = scroller.getBoundingClientRect();
    const rows = [...scroller.querySelectorAll<HTMLElement>('.row:not(.away)')];
    const row = rows.find((one) => one.getBoundingClientRect().bottom > top + edge + 1);
    this.#top = row?.dataset['key'] ?? this.#top;
    this.monthActive.emit(firstOfMonth(this.#top));
    if (scroller.scrollHeight - scroller.scrollTop - scroller.clientHeight < AHEAD) this.pages.more('asc');
    else if (scroller.scrollTop < AHEAD) this.pages.more('desc');
    else this.pages.completeHolidays();
  }

  #scroller(): HTMLElement | null {
    return this.#host.querySelector('.scroller');
  }
}
