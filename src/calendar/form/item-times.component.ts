/*
 * Edits when an item starts and ends, and keeps its repetition in step. The pickers' values pass
 * through `setDay` or `setMoment`, which read them in the user's time zone, and the functions of
 * `item-times` calculate the new times. All changes of times end in `#set`, which writes them to
 * `item` and then adapts `recurringConfig` to the new first day. The fields shown follow from the
 * item's type, its all-day state and whether a call has ended.
 */
import { Component, computed, inject, input, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Dates } from '#core/dates/dates.service';
import { toDay } from '#core/dates/day';
import { clockAt, type ClockTime, instantOf } from '#core/dates/instant';
import { ScreenType, screenType } from '#core/environment/screen-type';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { DateTimePickerComponent } from '#widgets/dates/date-time-picker.component';
import { InputDatePickerComponent } from '#widgets/dates/input-date-picker.component';
import { InputTimePickerComponent } from '#widgets/dates/input-time-picker.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { PopoverItemsComponent } from '#widgets/popovers/popover-items.component';
import { isMeeting } from '../appointment-kinds';
import { spanOf } from '../item-days';
import { IconRowComponent } from '../icon-row.component';
import type { RecurrenceConfig } from '../recurrence';
import { CalendarRecurrencePopoverComponent } from '../series/calendar-recurrence-popover.component';
import { followStart, NO_REPEAT, recurrencePresets, type Translate } from '../series/recurrence-choices';
import type { Draft } from './item-draft';
import { type Times, wholeDays, withEnd, withHours, withStart } from './item-times';

type Edge = 'start' | 'end';

/** The item's start and end, and the repetition of a new task. */
@Component({
  selector: 'item-times',
  imports: [
    DateTimePickerComponent,
    InputDatePickerComponent,
    InputTimePickerComponent,
    IconRowComponent,
    LocalizedDatePipe,
    SwitchFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './item-times.component.html',
  styles: `
    :host {
      display: grid;
      gap: 8px;
    }
    .pair {
      display: flex;
      gap: 8px;
    }
    .pair > .icon {
      align-self: center;
      inline-size: 28px;
      color: var(--ink-quiet);
      text-align: center;
    }
    input-date-picker,
    date-time-picker {
      flex: 3;
    }
    input-time-picker {
      flex: 2;
    }
    p {
      margin: 0 12px;
      color: var(--ink-second);
      font-size: 12px;
    }
    p[role='alert'] {
      color: var(--danger);
    }
  `,
})
export class ItemTimesComponent {
  readonly item = model.required<Draft>();
  readonly recurringConfig = model.required<RecurrenceConfig>();
  readonly callEnded = input(false);
  readonly edit = input(false);

  readonly #navigation = inject(Navigation);
  readonly #texts = inject(TranslateUtils);
  readonly #text: Translate = (key, params) => this.#texts.getTranslation(key, params);
  /**
   * Read once when the component is created, so all its calculations use the same zone.
   */
  readonly #zone = inject(Dates).style().timeZone;
  /** The times to restore when the user unchecks "all day". */
  #hours: Times | undefined;

  protected readonly onDesktop = computed(() => screenType() === ScreenType.desktop);
  protected readonly span = computed(() => spanOf(this.item(), this.#zone));
  protected readonly isMeeting = computed(() => isMeeting(this.item().type));
  /**
   * An ended call shows only its end and a meeting with hours shows both edges. An all-day meeting
   * shows just the start, because moving that moves all of its days.
   */
  protected readonly edges = computed((): Edge[] => [
    this.callEnded() ? 'end' : 'start',
    ...(this.isMeeting() && !this.item().all_day ? (['end'] as const) : []),
  ]);
  protected readonly hasClock = computed(
    () => this.item().type === 'call' || (this.item().type === 'whatsapp' && !this.onDesktop()),
  );
  /**
   * Equal times are allowed. A date that can't be parsed gives NaN, for which the comparison is
   * false, so no error shows.
   */
  protected readonly endsTooEarly = computed(
    () => Date.parse(this.item().final_date) < Date.parse(this.item().initial_date),
  );

  protected setAllDay(wanted: boolean): void {
    const item = this.item();
    this.#set(wanted ? wholeDays(item, this.#zone) : withHours(item, this.#hours, this.#zone));
    // `item` was read before `#set`, so it still has the hours. 14:00 to 15:30 becomes 00:00 to
    // 23:59, and unchecking restores 14:00 to 15:30 on the day then chosen. An item that was
    // opened as all-day has nothing stored and gets 09:00 to 10:00.
    this.#hours = wanted ? item : undefined;
  }

  protected setMoment(edge: Edge, moment: Date | null): void {
    if (!moment) return;
    const item = this.item();
    // A date field without a time returns midnight on this device, not in the user's time zone.
    const start = item.all_day ? instantOf(toDay(moment), '00:00', this.#zone) : moment;
    // A new start keeps the length: 10:00 to 11:00 moved to 14:00 ends at 15:00. A new end leaves
    // the start alone, except for an ended call: with a start at 10:00, an end at 09:00 puts both
    // at 09:00. All-day items move as a whole, whichever edge is given.
    this.#set(
      edge === 'start' || item.all_day
        ? withStart(item, start, this.#zone)
        : withEnd(item, moment, this.#zone, this.callEnded()),
    );
  }

  protected setDay(edge: Edge, picked: Date | null): void {
    if (!picked || this.item().all_day) return this.setMoment(edge, picked);
    // The picker supplies only the day, and the clock time comes from the present edge. An item
    // that starts on the 10th at 14:30 and is moved to the 12th still starts at 14:30. Passing
    // `picked` on directly would replace that time with the picker's own.
    this.setMoment(edge, instantOf(toDay(picked), this.clockOf(edge).time, this.#zone));
  }

  protected instantAt(edge: Edge): string {
    return edge === 'start' ? this.item().initial_date : this.item().final_date;
  }

  protected clockOf(edge: Edge): ClockTime {
    return clockAt(new Date(this.instantAt(edge)), this.#zone);
  }

  protected async showOptionsRecurring({ currentTarget }: Event): Promise<void> {
    const element = currentTarget as Element;
    const custom = { ...NO_REPEAT, name: 'Personalizar...' };
    // The custom entry is recognised below by identity, so this same object has to be in the list.
    const items = [...recurrencePresets(this.span().first, this.#text), custom];
    const preset = await this.#navigation.openPopover(PopoverItemsComponent, { items }, { element });
    const chosen =
      preset === custom
        ? await this.#navigation.openModal(
            CalendarRecurrencePopoverComponent,
            { recurringConfig: this.recurringConfig(), calendarItem: this.item() },
            { style: 'calendar-recurring-popover modal-question' },
          )
        : preset;
    // Closing the popover or the modal without a choice keeps the present repetition.
    if (chosen) this.recurringConfig.set(chosen);
  }

  #set(times: Times): void {
    // Has to be read before the update, because `span` is computed from `item` and gives the new
    // day afterwards. `followStart` needs both days to move the repetition along with the start.
    const before = this.span().first;
    this.item.update((item) => ({ ...item, ...times }));
    this.recurringConfig.update((choice) => followStart(choice, before, this.span().first, this.#text));
  }
}
