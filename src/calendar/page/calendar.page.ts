import { Component, computed, effect, inject, input, linkedSignal, signal, untracked, viewChild } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, merge, of } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import { type Day, firstOfMonth, partsOf, toDate } from '#core/dates/day';
import { TranslateUtils } from '#core/language/translate-utils';
import { MenuRequests } from '#core/navigation/menu-requests.service';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { SupportHelperComponent } from '#core/support/support-helper.component';
import { getAccountType, getCurrentDatabase } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { UsersService } from '#core/user/users.service';
import { differ } from '#core/utils/differ';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { RadioGroupComponent } from '#widgets/fields/radio-group.component';
import { AddButtonComponent } from '#widgets/list-pane/add-button.component';
import { ResultStripComponent } from '#widgets/list-pane/result-strip.component';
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
import { browse, monthTitle, periodsOf } from './calendar-periods';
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
    RadioGroupComponent,
    ReadFailureComponent,
    ResultStripComponent,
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
  readonly #me = inject(CurrentUserService).user()!;
  readonly #accountType = getAccountType(this.#me.profile);
  readonly #users = toSignal(
    inject(UsersService)
      .getColleagues(getCurrentDatabase(this.#me.profile))
      .pipe(catchError(() => of([]))),
    { initialValue: [] },
  );
  #creating = false;
  protected readonly month = inject(CalendarMonth);
  protected readonly agenda = viewChild<ScheduleComponent>('agenda');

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
  protected readonly scheduleShowDate = computed(() => toDate(this.#wish().day));
  /** The day to show. A new object scrolls the agenda there again, also for the same day. */
  readonly #wish = signal({ day: this.#dates.today() });
  /** The month at the top of the agenda. */
  protected readonly scrolledTo = linkedSignal(() => firstOfMonth(this.#wish().day));

  protected readonly period = computed(() => CalendarPeriodEnum[this.calendarFilter().period]);
  protected readonly periods = computed(() => periodsOf(this.calendarFilter().calendar_type));
  readonly #shownDay = computed(() => (this.period() === 'schedule' ? this.scrolledTo() : this.activeCalendarDate()));
  protected readonly monthActiveName = computed(() =>
    monthTitle(this.#shownDay(), this.#dates, this.#texts.getTranslation('of')),
  );
  readonly #activity = computed(() => (this.period() === 'schedule' ? 0 : this.calendarFilter().events));
  readonly #showsHolidays = computed(() => this.calendarFilter().show_holidays);
  protected readonly calendarEvents = computed(() =>
    showEventsByType(this.month.entries(), this.#activity()).filter(
      ({ kind }) => kind !== 'holiday' || this.#showsHolidays(),
    ),
  );
  /** Describes an active filter; empty while all of the user's own calendar is shown. */
  protected readonly narrowedTo = computed(() => {
    const { calendar_type, lease_status, user_id } = this.calendarFilter();
    const text = (key: string, params?: object): string => this.#texts.getTranslation(key, params);
    const name = this.#users().find(({ uid }) => uid === user_id)?.fullname;
    const words =
      calendar_type === 'vacation'
        ? [text('calendar_type_vacation'), lease_status !== 'all_status' && text(`lease_status_${lease_status}`)]
        : [
            user_id !== this.#me.uid && text('calendar_of', { name }),
            this.#activity() && text(CalendarActivityFilterEnum[this.#activity()]),
          ];
    return words.filter(Boolean).join(' · ');
  });

  protected readonly showFabButton = signal(true);
  protected readonly creatable = computed(() => {
    const offered = this.showFabButton() && this.#rights.onCalendar(this.#me.uid).write;
    return (offered ? kindsOffered(this.#accountType) : []).map((kind) => ({
      kind,
      name: `calendar_kind_${kind}`,
      icon: appointmentKinds[kind].icon,
    }));
  });

  constructor() {
    const query = computed(() => monthQuery(this.activeCalendarDate(), this.calendarFilter()), {
      equal: (one, other) => !differ(one, other),
    });
    effect(() => {
      const asked = query();
      untracked(() => this.month.load(asked));
    });
    // Swipes change the month here instead of opening the menu.
    const { swipe } = inject(MenuRequests);
    effect((onCleanup) => {
      if (this.#navigation.page()?.screen !== this.#screen) return;
      swipe.set(false);
      onCleanup(() => swipe.set(true));
    });
    merge(inject(CalendarService).changed, this.#screen.shownAgain)
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        this.month.load();
        this.agenda()?.reload();
      });
  }

  protected goTo(day: Day): void {
    this.activeCalendarDate.set(day);
    this.#wish.set({ day });
  }

  protected browseCalendar(by: -1 | 1): void {
    this.goTo(browse(this.#shownDay(), this.calendarFilter().period, by));
  }

  protected clickTodayButton(): void {
    this.showNavigationCalendar.set(false);
    this.goTo(this.#dates.today());
    this.month.load();
  }

  /** Opens the small month at today's date. */
  protected toggleNavigationCalendar(): void {
    this.showNavigationCalendar.update((shown) => !shown);
    if (this.showNavigationCalendar()) this.goTo(this.#dates.today());
  }

  protected showDateFromNavigationCalendar(day: Day): void {
    this.showNavigationCalendar.set(false);
    this.goTo(day);
  }

  protected dailyCalendarShowDate(day: Day): void {
    this.setPeriod(CalendarPeriodEnum.day);
    this.goTo(day);
  }

  protected setPeriod(period: CalendarPeriodEnum): void {
    this.calendarFilter.update((filter) => ({ ...filter, period }));
    this.goTo(this.activeCalendarDate());
  }

  protected async openFilter(): Promise<void> {
    this.showNavigationCalendar.set(false);
    const users = this.#users().filter(({ uid }) => this.#rights.onCalendar(uid).read);
    const params = { filter: this.calendarFilter(), users, userLoggedId: this.#me.uid, accountType: this.#accountType };
    const chosen = await this.#navigation.openModal(CalendarFilterComponent, params, { style: 'lateral-menu-right' });
    if (chosen) this.#apply(chosen);
  }

  protected clearFilter(): void {
    const own = { calendar_type: 'normal', events: 0, user_id: this.#me.uid } as const;
    this.#apply({ ...this.calendarFilter(), ...own });
  }

  protected async createEvent(kind: CalendarItemKind, initialDate?: Date): Promise<void> {
    if (this.#creating) return;
    this.#creating = true;
    const item = await this.#items.openForm({
      itemType: CalendarItemTypeEnum[kind],
      ...(initialDate && { initialDate }),
    });
    this.#creating = false;
    if (item && item !== true) this.agenda()?.reload(spanOf(item, this.#dates.style().timeZone).first);
  }

  protected async openEntry({ kind, key }: CalendarEntry): Promise<void> {
    if (!key) return;
    this.showNavigationCalendar.set(false);
    if (kind === 'stay') await this.#navigation.push('leases-page', { code: key });
    else await this.#items.openDetails(key);
  }

  #apply(chosen: CalendarFilter): void {
    const before = this.calendarFilter();
    this.calendarFilter.set(chosen);
    const listsAnother = chosen.period === CalendarPeriodEnum.schedule && chosen.user_id !== before.user_id;
    if (chosen.period !== before.period || listsAnother) this.goTo(this.#dates.today());
    if (chosen.calendar_type === before.calendar_type) return;
    this.showFabButton.set(chosen.calendar_type === 'normal');
    this.#screen.setParams({ calendar_type: chosen.calendar_type === 'vacation' ? 'vacation' : undefined });
  }
}
