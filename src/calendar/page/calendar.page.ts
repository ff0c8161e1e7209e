/*
 * Shows the calendar through signals: the active date and the filter give a month query,
 * CalendarMonth reads it, and the entries that come back are narrowed first by holidays and then
 * by activity. An effect asks for a month when the query changes, except in the agenda, which
 * loads its own items and is steered by a wished day or a month to scroll to. Methods that need
 * fresh data call load themselves after changing the signals. The effect runs later, finds that
 * query already taken and sends no second request.
 */
import { Component, computed, effect, inject, input, linkedSignal, signal, untracked, viewChild } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, of } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import { type Day, firstOfMonth, partsOf, toDate } from '#core/dates/day';
import { TranslateUtils } from '#core/language/translate-utils';
import { MenuRequests } from '#core/navigation/menu-requests.service';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { SupportHelperComponent } from '#core/support/support-helper.component';
import { getAccountType } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { UsersService } from '#core/user/users.service';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { AddButtonComponent } from '#widgets/list-pane/add-button.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { ScheduleComponent } from '../agenda/schedule.component';
import { appointmentKinds, kindsOffered } from '../appointment-kinds';
import { type CalendarEntry, showEventsByType } from '../calendar-entry';
import {
  CalendarActivityFilterEnum,
  type CalendarItemKind,
  CalendarItemTypeEnum,
  CalendarPeriodEnum,
  type CalendarTypeEnum,
} from '../calendar-enums';
import type { CalendarFilter } from '../calendar-item';
import { CalendarItems } from '../calendar-items.service';
import { CalendarRights } from '../calendar-rights.service';
import { CalendarService } from '../calendar.service';
import { CalendarGridComponent } from '../grid/calendar-grid.component';
import { spanOf } from '../item-days';
import { ReadFailureComponent } from '../read-failure.component';
import { CalendarFilterComponent } from './calendar-filter.component';
import { CalendarMonth, monthQuery } from './calendar-month.service';
import { browse, monthTitle } from './calendar-periods';
import { GoogleAccountComponent } from './google-account.component';
import { NavigationCalendarComponent } from './navigation-calendar.component';
import { SwipesDirective } from './swipes.directive';

/** One user's appointments, or the stays of vacation leases: as a month, a week, a day or a list. */
@Component({
  selector: 'calendar',
  imports: [
    AddButtonComponent,
    CalendarGridComponent,
    GoogleAccountComponent,
    ItemEmptyMessageComponent,
    NavigationCalendarComponent,
    PageHeaderComponent,
    ReadFailureComponent,
    ScheduleComponent,
    SupportHelperComponent,
    SwipesDirective,
    TranslatePipe,
  ],
  templateUrl: './calendar.page.html',
  styleUrl: './calendar.page.css',
  providers: [CalendarMonth],
  host: { '(keydown.escape)': 'showNavigationCalendar.set(false)' },
})
export class CalendarPage {
  readonly calendar_type = input<CalendarTypeEnum>();

  readonly #navigation = inject(Navigation);
  readonly #screen = inject(Screen);
  readonly #items = inject(CalendarItems);
  readonly #rights = inject(CalendarRights);
  readonly #dates = inject(Dates);
  readonly #texts = inject(TranslateUtils);
  /**
   * Read once, not tracked: rights, account type and the initial filter all refer to this user for
   * as long as the page lives.
   */
  readonly #me = inject(CurrentUserService).user()!;
  readonly #accountType = getAccountType(this.#me.profile);
  /**
   * A failed read becomes an empty list, because a signal made by toSignal throws on reading once
   * its source has failed.
   */
  readonly #users = toSignal(
    inject(UsersService)
      .getAllUsers()
      .pipe(catchError(() => of([]))),
    { initialValue: [] },
  );
  /**
   * True while the form for a new item is open, so that a second tap doesn't open another.
   */
  #creating = false;
  protected readonly month = inject(CalendarMonth);
  protected readonly agenda = viewChild<ScheduleComponent>('agenda');

  /**
   * Computed on first read, when the input already has its value. The input is read untracked and
   * the user is a plain field, so nothing resets the filter later, not even the parameter that
   * #apply changes.
   */
  protected readonly calendarFilter = linkedSignal((): CalendarFilter => ({
    period: CalendarPeriodEnum.month,
    events: CalendarActivityFilterEnum.all_activities,
    calendar_type: untracked(this.calendar_type) === 'vacation' ? 'vacation' : 'normal',
    show_holidays: true,
    user_id: this.#me.uid,
    lease_status: 'all_status',
  }));
  protected readonly activeCalendarDate = signal(this.#dates.today());
  protected readonly activeDay = partsOf(this.#dates.today()).day;
  protected readonly showNavigationCalendar = signal(false);
  /**
   * Follows the wish and not the active date, so a swipe in the small month can change the active
   * date without sending the agenda to a single day.
   */
  protected readonly scheduleShowDate = computed(() => toDate(this.#wish().day));
  /** The day to show. A new object scrolls the agenda there again, also for the same day. */
  readonly #wish = signal({ day: this.#dates.today() });
  /** The month to scroll to in the agenda. */
  protected readonly scheduleScrollToDate = signal<Date | undefined>(undefined);
  /** The month at the top of the agenda. */
  protected readonly scrolledTo = linkedSignal(() => firstOfMonth(this.#wish().day));

  /**
   * The enum is numeric, so indexing it with a value gives the name, such as 'schedule'.
   */
  protected readonly period = computed(() => CalendarPeriodEnum[this.calendarFilter().period]);
  /**
   * With English texts and today in 2026, a day in December 2025 reads "Dec 2025" in the agenda
   * and "Dec of 2025" in the other views; a day in March 2026 reads "March" in both.
   */
  protected readonly monthActiveName = computed(() =>
    this.period() === 'schedule'
      ? monthTitle(this.scrolledTo(), this.#dates)
      : monthTitle(this.activeCalendarDate(), this.#dates, this.#texts.getTranslation('of')),
  );
  /**
   * A computed of its own, so that a change to another part of the filter doesn't rebuild the
   * entries below.
   */
  readonly #showsHolidays = computed(() => this.calendarFilter().show_holidays);
  /**
   * The query doesn't carry show_holidays, so holidays are dropped here. The activity filter comes
   * one step later, so this list still has the entries of all activities.
   */
  protected readonly navigationCalendarEvents = computed(() =>
    this.month.entries().filter(({ kind }) => kind !== 'holiday' || this.#showsHolidays()),
  );
  protected readonly calendarEvents = computed(() =>
    showEventsByType(this.navigationCalendarEvents(), this.calendarFilter().events),
  );

  protected readonly showFabButton = signal(true);
  /**
   * Depends on the right to write in the user's own calendar, whichever user's calendar is shown.
   * Without it the list is empty.
   */
  protected readonly creatable = computed(() => {
    const offered = this.showFabButton() && this.#rights.onCalendar(this.#me.uid).write;
    return (offered ? kindsOffered(this.#accountType) : []).map((kind) => ({
      kind,
      name: `calendar_kind_${kind}`,
      ...(kind === 'whatsapp'
        ? { type: 'image_text', icon: 'assets/images/whatsapp-blue.svg' }
        : { icon: appointmentKinds[kind].icon }),
    }));
  });

  /**
   * A new object for each date or filter, but moving from 2026-03-10 to 2026-03-12 gives the same
   * year and month, and show then requests nothing.
   */
  readonly #query = computed(() => monthQuery(this.activeCalendarDate(), this.calendarFilter()));

  constructor() {
    // The query and the period are the dependencies. Untracked keeps signals that the service
    // reads from running this again.
    effect(() => {
      const query = this.#query();
      // The agenda reads its own items.
      if (this.period() !== 'schedule') untracked(() => this.month.show(query));
    });
    // Swipes change the month here instead of opening the menu.
    const { swipe } = inject(MenuRequests);
    // The cleanup runs when another screen comes to the front and when the page is destroyed.
    // Without it, swiping would stay switched off for the menu elsewhere.
    effect((onCleanup) => {
      if (this.#navigation.page()?.screen !== this.#screen) return;
      swipe.set(false);
      onCleanup(() => swipe.set(true));
    });
    inject(CalendarService)
      .changed.pipe(takeUntilDestroyed())
      .subscribe(() => {
        // Repeats the last query with load, since show would ignore a month that is already there.
        if (this.period() !== 'schedule') this.month.load();
      });
  }

  /**
   * The new wish also puts scrolledTo back to the first of that day's month. Clearing the scroll
   * month leaves the agenda with the day as its one target.
   */
  protected goTo(day: Day): void {
    this.activeCalendarDate.set(day);
    this.#wish.set({ day });
    this.scheduleScrollToDate.set(undefined);
  }

  protected browseCalendar(by: -1 | 1): void {
    // A week forward from 2026-03-30 is 2026-04-06, so this can also move the query to the next
    // month.
    const day = browse(this.activeCalendarDate(), this.calendarFilter().period, by);
    // The agenda stays where it is.
    if (day !== this.activeCalendarDate()) this.goTo(day);
  }

  protected clickTodayButton(): void {
    const period = this.period();
    if (period === 'day' || period === 'week') this.showNavigationCalendar.set(false);
    this.goTo(this.#dates.today());
    // Reads again even if today's month is already shown. The query is passed because the service
    // still holds the old one until the effect has run.
    if (period !== 'schedule') this.month.load(this.#query());
  }

  /** Opens the small month at today's date. In the agenda, which has no month of its own, it also reads its marks. */
  protected toggleNavigationCalendar(): void {
    // All three are read before any signal is set; opens would be wrong after the next line.
    const [opens, inAgenda, today] = [
      !this.showNavigationCalendar(),
      this.period() === 'schedule',
      this.#dates.today(),
    ];
    this.showNavigationCalendar.set(opens);
    // Outside the agenda, closing changes nothing more, and opening on today's date has its
    // entries already.
    if (!inAgenda && (!opens || this.activeCalendarDate() === today)) return;
    this.activeCalendarDate.set(today);
    // Closing in the agenda resets the active date but makes no wish, so the list stays where the
    // user scrolled.
    if (opens) this.#wish.set({ day: today });
    this.month.load(this.#query());
  }

  /**
   * In the agenda this moves the title and the scroll target to the start of the month and leaves
   * the wish alone. The load at the end is needed there because the effect skips the agenda.
   */
  protected swipeFromNavigationCalendar(day: Day): void {
    if (this.period() === 'schedule') {
      this.activeCalendarDate.set(day);
      this.scrolledTo.set(firstOfMonth(day));
      this.scheduleScrollToDate.set(toDate(firstOfMonth(day)));
    } else this.goTo(day);
    this.month.load(this.#query());
  }

  protected showDateFromNavigationCalendar(day: Day): void {
    this.showNavigationCalendar.set(false);
    this.goTo(day);
  }

  protected dailyCalendarShowDate(day: Day): void {
    this.calendarFilter.update((filter) => ({ ...filter, period: CalendarPeriodEnum.day }));
    this.goTo(day);
  }

  protected async openFilter(): Promise<void> {
    this.showNavigationCalendar.set(false);
    const users = this.#users().filter(({ uid }) => this.#rights.onCalendar(uid).read);
    const params = { filter: this.calendarFilter(), users, userLoggedId: this.#me.uid, accountType: this.#accountType };
    const chosen = await this.#navigation.openModal(CalendarFilterComponent, params, { style: 'lateral-menu-right' });
    if (chosen) this.#apply(chosen);
  }

  protected async createEvent(kind: CalendarItemKind, initialDate?: Date): Promise<void> {
    if (this.#creating) return;
    this.#creating = true;
    const item = await this.#items.openForm({
      itemType: CalendarItemTypeEnum[kind],
      ...(initialDate && { initialDate }),
    });
    this.#creating = false;
    // The result can be empty or just true; only a real item has a first day, taken in the user's
    // time zone, from which to reload. Without an agenda on the page nothing is called.
    if (item && item !== true) this.agenda()?.reload(spanOf(item, this.#dates.style().timeZone).first);
  }

  protected async openEntry({ kind, key }: CalendarEntry): Promise<void> {
    // An entry without a key has nothing to open. For a stay the key is the code of its lease.
    if (!key) return;
    this.showNavigationCalendar.set(false);
    if (kind === 'stay') await this.#navigation.push('leases-page', { code: key });
    else await this.#items.openDetails(key);
  }

  /**
   * Compares field by field with the filter in use, so the old one is read before it is replaced,
   * and the modal has to return a new object for changes to be noticed.
   */
  #apply(chosen: CalendarFilter): void {
    const before = this.calendarFilter();
    const isNew = (name: keyof CalendarFilter): boolean => chosen[name] !== before[name];
    this.calendarFilter.set(chosen);
    const listsAnother = chosen.period === CalendarPeriodEnum.schedule && isNew('user_id');
    // A new period, or another user's agenda, starts from today; other changes keep the date.
    if (isNew('period') || listsAnother) this.goTo(this.#dates.today());
    // Neither field is part of the query, so the effect alone would find nothing new. Outside the
    // agenda, a new user, type or lease status changes the query and is left to the effect.
    if (isNew('period') || isNew('show_holidays')) this.month.load(this.#query());
    if (!isNew('calendar_type')) return;
    this.showFabButton.set(chosen.calendar_type === 'normal');
    // The normal type needs no parameter, as the page falls back to it for anything but
    // 'vacation'.
    this.#screen.setParams({ calendar_type: chosen.calendar_type === 'vacation' ? 'vacation' : undefined });
  }
}
