import { Component, computed, effect, ElementRef, inject, input, model, output, untracked } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { ParamsOf } from '#core/navigation/names';
import { formatDate, hasHalfDays } from '#core/dates/date-format';
import { Dates } from '#core/dates/dates.service';
import { clockAt, type ClockTime, instantOf } from '#core/dates/instant';
import { Navigation } from '#core/navigation/navigation.service';
import { LineRippleDirective } from '#widgets/fields/line-ripple.directive';
import { isEmpty, TextFieldBase } from '#widgets/fields/text-field-base';
import type { AnyDate } from './availability';
import { ClockPickerPopoverComponent } from './clock-picker-popover.component';
import { DatePickerPopoverComponent } from './date-picker-popover.component';
import { clockOf, dateAt, type DateReading, textAt } from './wall-clock';

/**
 * Chooses a date, with or without its time, from a calendar and a clock. Edits a day ("2026-03-01") or, with
 * `showHour`, an instant ("2026-03-01T15:00:00.000Z") through `[formField]` or `[(value)]`. Alternatively a screen
 * passes `date` and listens to `emitDate`.
 */
@Component({
  selector: 'date-time-picker',
  imports: [LineRippleDirective, TranslatePipe],
  templateUrl: './date-time-picker.component.html',
  styleUrl: './date-time-picker.component.css',
})
export class DateTimePickerComponent extends TextFieldBase<string | null> {
  override readonly value = model<string | null>(null);
  readonly date = input<AnyDate>();
  readonly showHour = input(true);
  /** Writes the day as "dd/MM/yyyy" instead of "EEE, dd MM yyyy". */
  readonly dateDefault = input(false);
  readonly showLabel = input(false);
  /** With `dateDefault`: `date` is a text whose day is shown as written, without regard to time zones. */
  readonly removeTimezone = input(false);
  /** `date` is a text whose day and time are shown as written, even if it ends with "Z" or an offset. */
  readonly dateWithoutTimezone = input(false);
  /** False leaves clicks to the screen. */
  readonly enabledClick = input(true);
  readonly minDate = input<AnyDate>();
  readonly maxDate = input<AnyDate>();
  readonly unavailableDates = input<readonly AnyDate[] | null>();
  /** Opens the clock when it becomes true. */
  readonly showDateTimePicker = input(false);
  readonly showClearDate = input(false);
  readonly emitDate = output<Date | null>();
  readonly onDatePickerClosed = output<false>();
  readonly onTimePickerClosed = output<false>();

  readonly #dates = inject(Dates);
  readonly #navigation = inject(Navigation);
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  #choosing = false;

  readonly #reading = computed((): DateReading => ({
    hasTime: this.showHour(),
    asWritten: this.dateWithoutTimezone() || (this.removeTimezone() && this.dateDefault()),
    timeZone: this.#dates.style().timeZone,
  }));
  readonly #is24Hours = computed(() => !hasHalfDays(this.#dates.style().language));
  protected readonly shown = computed(() =>
    clockOf(this.date() === undefined ? this.value() : this.date(), this.#reading()),
  );
  protected readonly dateText = computed(() => this.#write(this.dateDefault() ? 'dd/MM/yyyy' : 'EEE, dd MM yyyy'));
  protected readonly timeText = computed(() => this.#write(this.#is24Hours() ? 'HH:mm' : 'hh:mm a'));
  protected readonly caption = computed(() => this.label() || this.placeholder());

  constructor() {
    super();
    effect(() => {
      if (this.showDateTimePicker()) untracked(() => void this.openTimePick());
    });
  }

  async openCalendar(): Promise<void> {
    const shown = this.shown();
    const limits = { unavailableDates: this.unavailableDates(), minDate: this.minDate(), maxDate: this.maxDate() };
    const date = await this.#open(
      DatePickerPopoverComponent,
      { date: shown && instantOf(shown.day, shown.time), ...limits },
      'datepicker-popover',
    );
    // A new date gets the current time.
    const time = this.showHour() ? `${clockAt(new Date(), this.#reading().timeZone).time.slice(0, 5)}:00` : '00:00:00';
    if (date) this.#send({ day: clockAt(date).day, time: shown?.time ?? time });
    this.onDatePickerClosed.emit(false);
  }

  async openTimePick(): Promise<void> {
    const shown = this.shown();
    const date = await this.#open(
      ClockPickerPopoverComponent,
      { date: shown && instantOf(shown.day, shown.time), is24HoursView: this.#is24Hours() },
      'timepicker-popover',
    );
    if (date) this.#send(clockAt(date));
    this.onTimePickerClosed.emit(false);
  }

  protected override isMissing(): boolean {
    return isEmpty(this.date() === undefined ? this.value() : this.date());
  }

  clearDate(event: Event): void {
    event.stopPropagation();
    this.value.set(null);
    this.emitDate.emit(null);
  }

  /** The open calendar or clock has the focus, but the user hasn't left the field. */
  protected override onBlur(): void {
    if (!this.#choosing) super.onBlur();
  }

  async #open(
    popover: typeof DatePickerPopoverComponent | typeof ClockPickerPopoverComponent,
    params: ParamsOf<typeof popover>,
    style: string,
  ): Promise<Date | undefined> {
    this.#choosing = true;
    const date = await this.#navigation.openPopover(popover, params, { element: this.#host, style });
    this.#choosing = false;
    return date;
  }

  #send(chosen: ClockTime): void {
    this.value.set(this.showHour() ? textAt(chosen, this.#reading()) : chosen.day);
    this.emitDate.emit(dateAt(chosen, this.#reading()));
  }

  #write(pattern: string): string {
    const shown = this.shown();
    return shown ? formatDate(`${shown.day}T${shown.time}Z`, pattern, { ...this.#dates.style(), timeZone: 'UTC' }) : '';
  }
}
