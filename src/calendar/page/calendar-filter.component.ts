/*
 * Lets the user edit the calendar's filter in a panel without touching the opener's object. Each
 * choice goes through `set` into the local copy, and the template and the dependent lists follow
 * that copy. Applying closes the screen with the copy; closing the panel returns nothing. A change
 * of calendar type goes through `setCalendarType`, because the period and lease status may not
 * suit the new type.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { hasProperties } from '#core/agency/has-properties';
import { Screen } from '#core/navigation/screen';
import type { UserEntry } from '#core/user/users.service';
import { leaseStatuses } from '#leases/lease-enums';
import { SeparateLineComponent } from '#widgets/display/separate-line.component';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { FilterCheckComponent } from '#widgets/list-pane/filter-check.component';
import { FilterChoiceComponent } from '#widgets/list-pane/filter-choice.component';
import { FilterPanelComponent } from '#widgets/list-pane/filter-panel.component';
import { allAppointmentKinds, appointmentKinds } from '../appointment-kinds';
import { CalendarActivityFilterEnum, CalendarPeriodEnum, CalendarTypeEnum } from '../calendar-enums';
import type { CalendarFilter } from '../calendar-item';
import { periodsOf } from './calendar-periods';

/** Edits a copy of the calendar's filter, and closes with it when the user applies it. */
@Component({
  selector: 'calendar-filter',
  imports: [
    FilterCheckComponent,
    FilterChoiceComponent,
    FilterPanelComponent,
    SelectFieldComponent,
    SeparateLineComponent,
    TranslatePipe,
  ],
  template: `
    @let chosen = filterParams();
    <filter-panel (applied)="screen.close(chosen)" (closed)="screen.close()">
      @if (hasProperties(accountType())) {
        <filter-choice
          [label]="'calendar_type' | translate"
          [options]="calendarTypesList"
          [value]="chosen.calendar_type"
          (chosen)="setCalendarType($event)"
        />
      }
      @if (chosen.calendar_type === 'vacation' && filter().calendar_type === 'vacation') {
        <filter-choice
          [label]="'status' | translate"
          [options]="calendarLeaseStatusList"
          [value]="chosen.lease_status"
          (chosen)="set({ lease_status: $event })"
        />
      }
      <filter-choice
        [label]="'period' | translate"
        [options]="periodList()"
        [value]="chosen.period"
        (chosen)="set({ period: $event })"
      />
      @if (chosen.calendar_type === 'normal' && chosen.period !== agenda) {
        <filter-choice
          [label]="'calendar_activities' | translate"
          [options]="eventsList"
          [value]="chosen.events"
          (chosen)="set({ events: $event })"
        />
      }
      <separate-line />
      <filter-check
        [label]="'display_holiday' | translate"
        [checked]="chosen.show_holidays"
        (checkedChange)="set({ show_holidays: $event })"
      />
      @if (chosen.calendar_type === 'normal' && userList().length > 1) {
        <separate-line />
        <select-field
          [label]="'user' | translate"
          [placeholder]="'select' | translate"
          [items]="userList()"
          [value]="selectedUserName()"
          (chosen)="set({ user_id: $event.uid })"
        />
      }
    </filter-panel>
  `,
})
export class CalendarFilterComponent {
  protected readonly hasProperties = hasProperties;
  /**
   * Besides starting the copy, it decides whether lease statuses appear: both it and the copy must
   * be of type `vacation`. Choosing that type in the panel alone doesn't bring them up.
   */
  readonly filter = input.required<CalendarFilter>();
  /** The users whose calendars the signed-in user may see. */
  readonly users = input<readonly UserEntry[]>([]);
  /**
   * Used only to put this user first in the list.
   */
  readonly userLoggedId = input('');
  /**
   * Decides whether the choice of calendar type appears at all.
   */
  readonly accountType = input('');
  readonly screen = inject<Screen<CalendarFilter>>(Screen);

  /**
   * Held as a field for the template, which hides the activities in this period.
   */
  protected readonly agenda = CalendarPeriodEnum.schedule;
  /**
   * Starts again from the input whenever the opener passes another filter, which drops edits not
   * yet applied. The copy is shallow, so fields must be replaced and not changed in place.
   */
  protected readonly filterParams = linkedSignal(() => ({ ...this.filter() }));
  protected readonly calendarTypesList = Object.values(CalendarTypeEnum).map((value) => ({ value, name: value }));
  protected readonly calendarLeaseStatusList = ['all_status' as const, ...leaseStatuses].map((value) => ({
    value,
    name: `calendar_lease_${value}`,
  }));
  /**
   * Follows the copy and not the input, so the periods change as soon as another type is chosen.
   */
  protected readonly periodList = computed(() => periodsOf(this.filterParams().calendar_type));
  /**
   * Each name must be a key of `CalendarActivityFilterEnum`, which supplies the value stored in
   * the filter.
   */
  protected readonly eventsList = [
    'all_activities' as const,
    'all_activities_without_whatsapp' as const,
    ...allAppointmentKinds('task', 'call').map((kind) => appointmentKinds[kind].filter),
  ].map((name) => ({ value: CalendarActivityFilterEnum[name], name }));
  /** The signed-in user comes first. */
  protected readonly userList = computed(() =>
    this.users()
      .map(({ uid, fullname: name }) => ({ uid, name }))
      .sort((one, other) => Number(other.uid === this.userLoggedId()) - Number(one.uid === this.userLoggedId())),
  );
  /**
   * Null when the filter has no user or one who isn't in the list.
   */
  protected readonly selectedUserName = computed(
    () => this.userList().find(({ uid }) => uid === this.filterParams().user_id)?.name ?? null,
  );

  /**
   * Builds a new object, because a signal doesn't notice a change inside the old one.
   */
  protected set(changes: Partial<CalendarFilter>): void {
    this.filterParams.update((filter) => ({ ...filter, ...changes }));
  }

  protected setCalendarType(calendar_type: CalendarTypeEnum): void {
    // Asks for the new type's periods directly, as `periodList` still shows the old type's until
    // `set` has run.
    const stays = periodsOf(calendar_type).some(({ value }) => value === this.filterParams().period);
    // Keeps the period if the new type offers it and otherwise falls back to the month; spreading
    // `false` adds nothing. The lease status returns to `all_status` either way, so a status
    // chosen earlier can't stay on unseen.
    this.set({ calendar_type, lease_status: 'all_status', ...(!stays && { period: CalendarPeriodEnum.month }) });
  }
}
