import { Component, computed, inject, input, linkedSignal, output } from '@angular/core';
import { type Day, toDate } from '#core/dates/day';
import { Dates } from '#core/dates/dates.service';
import { readClock } from '#core/dates/instant';
import { type AnyDate, availability, type Limits, nearestDay } from './availability';
import { MonthGridComponent } from './month-grid.component';

/** The calendar of a date field that can also be typed into. One click chooses the day. */
@Component({
  selector: 'calendar-day-picker',
  imports: [MonthGridComponent],
  template: `<month-grid
    [(view)]="view"
    [selected]="selected()"
    [isAvailable]="isAvailableDate()"
    (picked)="dayClicked($event)"
  />`,
  host: { '(keydown.escape)': '$event.preventDefault(); close()' },
})
export class CalendarDayPickerComponent {
  readonly unavailableDates = input<readonly AnyDate[] | null>();
  readonly minDate = input<AnyDate>();
  readonly maxDate = input<AnyDate>();
  /** The month to show; defaults to the current one. */
  readonly viewDate = input<AnyDate>();
  readonly selected = input<Day | null>(null);
  readonly onDayClick = output<Date>();
  /** The calendar was closed without a choice. */
  readonly onBackdropClick = output<void>();

  readonly #dates = inject(Dates);
  readonly #limits = computed((): Limits => ({
    unavailableDates: this.unavailableDates(),
    minDate: this.minDate(),
    maxDate: this.maxDate(),
  }));
  protected readonly view = linkedSignal(() => {
    // Unavailable days lie in the future, so the calendar starts with the current month.
    const day = this.unavailableDates() ? null : readClock(this.viewDate())?.day;
    return nearestDay(day ?? this.#dates.today(), this.#limits());
  });
  readonly isAvailableDate = computed(() => availability(this.#limits()));

  dayClicked(day: Day): void {
    this.onDayClick.emit(toDate(day));
  }

  close(): void {
    this.onBackdropClick.emit();
  }
}
