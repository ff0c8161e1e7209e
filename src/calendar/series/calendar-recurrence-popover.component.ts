/*
 * Edits a custom repetition in signals that start from the given configuration, so the opener's
 * object stays unchanged until the screen closes with a new one. The item's first day supplies
 * defaults for the weekday, the monthly choices and the last day. Each edit recomputes mistake,
 * and done closes only when that is empty.
 */
import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Dates } from '#core/dates/dates.service';
import { addMonths, type Day, weekdayOf } from '#core/dates/day';
import { TranslateUtils } from '#core/language/translate-utils';
import { Screen } from '#core/navigation/screen';
import { DateTimePickerComponent } from '#widgets/dates/date-time-picker.component';
import { type FieldValue, InputFieldComponent } from '#widgets/fields/input-field.component';
import { OptionChipsComponent } from '#widgets/forms/option-chips.component';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import type { CalendarItem } from '../calendar-item';
import { spanOf } from '../item-days';
import { frequencies, type Frequency, type RecurrenceConfig, weekdayCodes } from '../recurrence';
import { customName, monthlyByDate, monthlyByWeekday, type Translate } from './recurrence-choices';

/**
 * Turns a weekday code into both the option's value and its translation key; #byDay maps it back.
 */
const DAY_KEY = 'recurring_day_';
/**
 * The highest number accepted, inclusive, for the interval and for the count.
 */
const MOST = 999;

/** Sets up a custom repetition on a copy of the opener's choice. */
@Component({
  selector: 'calendar-recurrence-popover',
  imports: [DateTimePickerComponent, InputFieldComponent, OptionChipsComponent, SelectFieldComponent, TranslatePipe],
  templateUrl: './calendar-recurrence-popover.component.html',
  styleUrl: './calendar-recurrence-popover.component.css',
})
export class CalendarRecurrencePopoverComponent {
  readonly recurringConfig = input.required<RecurrenceConfig>();
  readonly calendarItem = input.required<CalendarItem>();
  readonly screen = inject<Screen<RecurrenceConfig>>(Screen);

  readonly #dates = inject(Dates);
  readonly #texts = inject(TranslateUtils);
  readonly #text: Translate = (key, params) => this.#texts.getTranslation(key, params);

  protected readonly start = computed(() => spanOf(this.calendarItem(), this.#dates.style().timeZone).first);
  protected readonly interval = linkedSignal<FieldValue>(() => this.recurringConfig().interval ?? 1);
  /**
   * An item that doesn't repeat has an empty freq, which ?? would keep; || replaces it with
   * 'weekly'.
   */
  protected readonly freq = linkedSignal<Frequency>(() => this.recurringConfig().freq || 'weekly');
  protected readonly units = computed(() =>
    frequencies.map((freq) => ({ freq, name: `recurring_${Number(this.interval()) > 1 ? 'units' : 'unit'}_${freq}` })),
  );
  protected readonly unit = computed(() => this.units().find(({ freq }) => freq === this.freq())!.name);

  protected readonly weeklyOptions = weekdayCodes.map((code) => DAY_KEY + code);
  /**
   * Only a weekly choice brings its own days. Otherwise the start's weekday is preselected:
   * 2026-03-10 is a Tuesday and gives recurring_day_tu.
   */
  protected readonly days = linkedSignal<string | string[] | null>(() => {
    const { freq, by_day } = this.recurringConfig();
    return (freq === 'weekly' ? by_day : [weekdayCodes[weekdayOf(this.start())]]).map((code) => DAY_KEY + code);
  });
  protected readonly monthlyOptions = computed(() => [
    monthlyByDate(this.start(), this.#text),
    monthlyByWeekday(this.start(), this.#text),
  ]);
  /**
   * Weekday codes in a monthly choice mean the second option, such as 2tu; an empty list means the
   * same date each month.
   */
  protected readonly monthly = linkedSignal(() => {
    const { freq, by_day } = this.recurringConfig();
    return this.monthlyOptions()[freq === 'monthly' && by_day.length ? 1 : 0]!;
  });

  protected readonly ends = linkedSignal(() => this.recurringConfig().freq_recurring ?? 'in');
  protected readonly until = linkedSignal<Day | null>(
    () => this.recurringConfig().default_until ?? addMonths(this.start(), 3),
  );
  protected readonly count = linkedSignal<FieldValue>(() => this.recurringConfig().count ?? 10);

  protected readonly attempted = signal(false);
  /**
   * Filtering the fixed list puts the days in order from Sunday, however they were picked:
   * Thursday, then Monday gives mo, th. Null gives none.
   */
  readonly #byDay = computed(() => weekdayCodes.filter((code) => this.days()?.includes(DAY_KEY + code)));
  /**
   * Checks only the fields that the choice uses, and reports the first mistake. A missing last day
   * counts as '', which sorts before any day and so fails; a last day equal to the start passes.
   */
  protected readonly mistake = computed(() => {
    if (!isCount(this.interval()) || (this.ends() === 'after' && !isCount(this.count()))) return 'recurring_bad_number';
    if (this.freq() === 'weekly' && !this.#byDay().length) return 'recurring_no_day';
    return this.ends() === 'in' && (this.until() ?? '') < this.start() ? 'calendar_end_before_start' : '';
  });

  protected done(): void {
    this.attempted.set(true);
    if (this.mistake()) return;
    const [freq, until] = [this.freq(), this.until()!];
    // The monthly option comes after by_day so that its weekday code replaces the empty list. Only
    // one of until and count is set, and customName tells the two endings apart by that. Having
    // freq_recurring marks the choice as custom, so followStart leaves it alone.
    const config: RecurrenceConfig = {
      name: '',
      by_day: freq === 'weekly' ? this.#byDay() : [],
      ...(freq === 'monthly' && this.monthly()),
      freq,
      interval: Number(this.interval()),
      freq_recurring: this.ends(),
      default_until: until,
      ...(this.ends() === 'in' ? { until } : { count: Number(this.count()) }),
    };
    // The name comes last because it is built from the finished configuration.
    this.screen.close({ ...config, name: customName(config, this.#text, (day) => this.#dates.format(day)) });
  }
}

/**
 * Number turns an empty field into 0, which fails, as do 2.5 and 1000.
 */
function isCount(value: FieldValue): boolean {
  return Number.isInteger(Number(value)) && Number(value) >= 1 && Number(value) <= MOST;
}
