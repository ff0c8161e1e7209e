/*
 * Wraps a FullCalendar instance and keeps it in step with the inputs through two effects: one
 * passes on changed options, the other moves the view and date. The grid runs in UTC but is fed
 * the user's local times, so each `Date` from the library carries a local time in its UTC fields.
 * Taps and selections go through `#choose`, which turns such a time into a real instant before it
 * is emitted. The calendar exists only after the first render, so whatever uses it must cope with
 * `undefined`.
 */
import {
  afterNextRender,
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  input,
  output,
  signal,
  untracked,
  ViewEncapsulation,
} from '@angular/core';
import { Calendar, type CalendarOptions, type EventApi } from 'fullcalendar';
import dayGrid from 'fullcalendar/daygrid';
import interaction from 'fullcalendar/interaction';
import timeGrid from 'fullcalendar/timegrid';
import { Dates } from '#core/dates/dates.service';
import { addDays, type Day, firstOfMonth, lastOfMonth, partsOf, weekdayOf } from '#core/dates/day';
import { clockAt, instantOf } from '#core/dates/instant';
import { ScreenType, screenType } from '#core/environment/screen-type';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { type CalendarEntry, clockOf, entriesOn } from '../calendar-entry';
import { GRID_LOOK, toGridEvent } from './grid-look';
import { MORE_EVENTS_WIDTH, MoreEventsComponent } from './more-events.component';

export type GridPeriod = 'day' | 'week' | 'month';

const VIEWS = { day: 'timeGridDay', week: 'timeGridWeek', month: 'dayGridMonth' } as const;
/**
 * The length of one slot in milliseconds, added to a tapped time to get its end.
 */
const SLOT = 30 * 60_000;
/** The start time when the user chooses only a day. */
const MORNING = '09:00';

/**
 * Right only for the grid's own dates, whose UTC fields hold local time. For a real instant it
 * could give the neighboring day.
 */
const dayOf = (date: Date): Day => date.toISOString().slice(0, 10);
/**
 * Relies on `toGridEvent`, which stores the entry under this name.
 */
const entryOf = (event: EventApi): CalendarEntry => event.extendedProps['entry'] as CalendarEntry;
/**
 * Sets the text through `textContent`, so markup in an entry's title or address appears literally.
 */
const element = (tag: string, textContent: string, className = ''): HTMLElement =>
  Object.assign(document.createElement(tag), { textContent, className });

/** A month, week or day with its entries. They can't be dragged; the form changes their times. */
@Component({
  selector: 'calendar-grid',
  template: '',
  styleUrls: ['./entry-colors.css', './calendar-grid.component.css'],
  encapsulation: ViewEncapsulation.None,
  host: {
    id: 'calendar',
    '[class]': 'period()',
    '[class.this-month]': 'isThisMonth()',
    '[style.--past-days]': 'pastDays()',
  },
})
export class CalendarGridComponent {
  readonly period = input.required<GridPeriod>();
  readonly date = input.required<Day>();
  readonly entries = input.required<readonly CalendarEntry[]>();
  /** Whether the user can select free time for a new item. */
  readonly selectable = input(false);
  readonly opened = output<CalendarEntry>();
  readonly dayChosen = output<Day>();
  /** The end of the selected time. */
  readonly timeChosen = output<Date>();

  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #dates = inject(Dates);
  readonly #texts = inject(TranslateUtils);
  readonly #navigation = inject(Navigation);
  /** Created directly: the library's Angular component throws when it is destroyed before its first render. */
  readonly #calendar = signal<Calendar | undefined>(undefined);

  protected readonly isThisMonth = computed(() => this.date().slice(5, 7) === this.#dates.today().slice(5, 7));
  /** The days of this week before today. */
  protected readonly pastDays = computed(() => (this.date(), weekdayOf(this.#dates.today())));
  /**
   * Counts the week rows the month needs, with the blank days before the 1st included. A month of
   * 31 days that starts on a Saturday gives (6 + 31) / 7, rounded up to 6, hence `rows6`. Four
   * weeks or fewer, and the other periods, get the plain class.
   */
  readonly #rowClass = computed(() => {
    const [first, { day: length }] = [firstOfMonth(this.date()), partsOf(lastOfMonth(this.date()))];
    const weeks = Math.ceil((weekdayOf(first) + length) / 7);
    return this.period() === 'month' && weeks > 4 ? `grid-line rows${weeks}` : 'grid-line';
  });
  /**
   * Computed separately, so that the array stays the same object until the entries change and
   * other updates don't reload the events.
   */
  readonly #events = computed(() => this.entries().map(toGridEvent));
  readonly #options = computed((): CalendarOptions => ({
    ...this.#fixed(),
    dayRowClass: this.#rowClass(),
    selectable: this.selectable(),
    events: this.#events(),
  }));

  /**
   * Options that depend only on language and time zone. Period and date are read untracked because
   * they merely set the start; tracking them would rebuild every callback here each time the user
   * moves to another date.
   */
  readonly #fixed = computed((): CalendarOptions => {
    const { timeZone, language } = this.#dates.style();
    const text = (key: string): string => this.#texts.getTranslation(key);
    return {
      ...GRID_LOOK,
      plugins: [dayGrid, timeGrid, interaction],
      initialView: VIEWS[untracked(this.period)],
      initialDate: untracked(this.date),
      locale: language,
      timeZone: 'UTC',
      // Gives the current time in the user's zone as text without an offset, to match the entries.
      // At 18:00 UTC, three hours behind, the line stands at 15:00. The day must come before the
      // time in the object from `clockAt`.
      now: () => Object.values(clockAt(new Date(), timeZone)).join('T'),
      height: '100%',
      headerToolbar: false,
      firstDay: 0,
      fixedWeekCount: false,
      nowIndicator: true,
      scrollTime: '07:30',
      scrollTimeReset: false,
      slotMinHeight: 26,
      slotEventOverlap: false,
      defaultTimedEventDuration: '00:15',
      // An entry that ends before 06:00 doesn't appear on that day.
      nextDayThreshold: '06:00',
      eventDisplay: 'block',
      eventMinHeight: 22,
      eventShortHeight: 34,
      views: { dayGrid: { dayMaxEvents: true }, timeGridWeek: { eventMaxStack: 3 }, timeGridDay: { eventMaxStack: 6 } },
      dayMaxEvents: 3,
      allDayText: text('all_day'),
      slotHeaderContent: ({ date }) => date.toISOString().slice(11, 16),
      dayHeaderContent: ({ date, dow, view }) => ({ domNodes: [this.#header(dayOf(date), dow, view.type)] }),
      eventContent: ({ event, view }) => ({ domNodes: this.#content(event, view.type) }),
      moreLinkContent: ({ num }) => ` ${text('more')} ${num}`,
      moreLinkHint: (num) => `${text('more')} ${num}`,
      // A returned value that is no view's name keeps the grid from opening its own list.
      moreLinkClick: ({ date, jsEvent }) => this.#showMoreEvents(dayOf(date), jsEvent) as never,
      navLinks: true,
      navLinkHint: (day) => day,
      navLinkDayClick: (date) => this.dayChosen.emit(dayOf(date)),
      // The tooltip gives the whole title where the cell cuts it off.
      eventDidMount: ({ el, event }) => (el.title = event.title),
      eventClick: ({ event }) => this.opened.emit(entryOf(event)),
      // Also fires while `selectable` is off, so `#tap` checks that itself.
      dateClick: ({ date, allDay }) => this.#tap(date, allDay),
      selectMinDistance: 8,
      // The library's end is exclusive. Whole days selected from the 10th to the 12th end on the
      // 13th, so one day is taken off; a timed selection keeps its end.
      select: ({ end, allDay }) => this.#choose(allDay ? addDays(dayOf(end), -1) : dayOf(end), allDay ? null : end),
    };
  });

  constructor() {
    // The options the library received last, against which the first effect compares.
    let shown: CalendarOptions = {};
    afterNextRender(() => {
      shown = this.#options();
      const calendar = new Calendar(this.#host.appendChild(document.createElement('div')), shown);
      calendar.render();
      // Set only after `render`, so the effects never see a calendar that hasn't been drawn.
      // Setting it also runs them again, which picks up the current date and view.
      this.#calendar.set(calendar);
    });
    // Does nothing if the component goes away before its first render, as no calendar was made.
    inject(DestroyRef).onDestroy(() => this.#calendar()?.destroy());
    effect(() => {
      const [calendar, options] = [this.#calendar(), this.#options()];
      // Compares by identity. This works because each computed part returns the same object until
      // something it reads changes.
      const changed = (Object.keys(options) as (keyof CalendarOptions)[]).filter(
        (name) => options[name] !== shown[name],
      );
      if (!calendar || !changed.length) return;
      shown = options;
      calendar.resetOptions(options, changed);
    });
    // Changes the view only when the period differs, and passes the date along in the same call.
    // Otherwise moving to the date is enough.
    effect(() => {
      const [view, date] = [VIEWS[this.period()], this.date()];
      const calendar = this.#calendar();
      if (calendar?.view.type === view) calendar.gotoDate(date);
      else calendar?.changeView(view, date);
    });
  }

  /** On touch screens a tap in the month opens the day: entries are too small to hit. */
  #tap(date: Date, allDay: boolean): void {
    if (this.period() === 'month' && screenType() !== ScreenType.desktop) return this.dayChosen.emit(dayOf(date));
    // A tap at 10:00 gives 10:30 as the end. A tap at 23:30 ends at 00:00, and `dayOf(end)` then
    // rightly gives the next day.
    const end = new Date(date.getTime() + SLOT);
    if (this.selectable()) this.#choose(dayOf(end), allDay ? null : end);
  }

  /**
   * Clears the library's highlight, then reads the clock from the UTC fields and places it in the
   * user's zone. An end at 15:30, three hours behind UTC, is emitted as 18:30 UTC. A null clock
   * means that only a day was chosen, so `MORNING` applies.
   */
  #choose(day: Day, clock: Date | null): void {
    this.#calendar()?.unselect();
    this.timeChosen.emit(instantOf(day, clock?.toISOString().slice(11, 16) ?? MORNING, this.#dates.style().timeZone));
  }

  /** Opens the list above the cell, so that the day stays in view. */
  async #showMoreEvents(day: Day, event: Event): Promise<void> {
    const params = { day, entries: entriesOn(day, this.entries()) };
    // Must be read before the `await`: `currentTarget` is null once the event has been dispatched.
    const link = (event.currentTarget ?? event.target) as Element;
    const [{ left, top }, grid] = [link.getBoundingClientRect(), this.#host.getBoundingClientRect()];
    // With the grid's right edge at 1000, a link at 600 fits (920) and the list starts at 598. A
    // link at 700 would reach 1020, so the list moves to 664.
    const fits = left + MORE_EVENTS_WIDTH <= grid.right;
    const place = { left: fits ? left - 2 : grid.right - MORE_EVENTS_WIDTH - 16, top: top - 84, width: 0, height: 0 };
    const entry = await this.#navigation.openPopover(MoreEventsComponent, params, { event, box: place, above: true });
    // Closing the list without a choice gives no entry, and nothing opens.
    if (entry) this.opened.emit(entry);
  }

  /**
   * In the month a column stands for a weekday, so only the weekday is compared with today's. The
   * other views add the day number without its leading zero, "05" as "5", and mark the exact day.
   */
  #header(day: Day, weekday: number, view: string): HTMLElement {
    const today = this.#dates.today();
    const name = element('span', this.#dates.weekdayNames('EEE')[weekday]!.replace('.', ''));
    const header = element('div', '', 'grid-header');
    if (view === VIEWS.month) name.classList.toggle('grid-weekday-now', weekday === weekdayOf(today));
    else
      header.append(element('b', day.slice(8).replace(/^0/, ''), `grid-day-number ${day === today ? 'grid-now' : ''}`));
    header.append(name);
    return header;
  }

  /**
   * The month shows the time before the title, except for all-day entries. In the week and day the
   * position already tells the time, so the address is added instead, if there is one.
   */
  #content(event: EventApi, view: string): HTMLElement[] {
    const entry = entryOf(event);
    const title = element('b', entry.title);
    if (view === VIEWS.month) return event.allDay ? [title] : [element('time', `${clockOf(entry)} `), title];
    return entry.address ? [title, element('span', `\t${entry.address}`)] : [title];
  }
}
