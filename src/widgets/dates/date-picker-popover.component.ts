/*
 * Lets the user browse months and years, select a day, and confirm it with a button that is
 * disabled while that day is unavailable. The given date is split into day and time: the day seeds
 * both the selection and the visible month, while the time is set aside and joined to the selected
 * day again at the end. Cancelling closes the screen without a value, which the opener must take
 * as no change.
 */
import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Day } from '#core/dates/day';
import { Dates } from '#core/dates/dates.service';
import { clockAt, instantOf } from '#core/dates/instant';
import { Screen } from '#core/navigation/screen';
import { type AnyDate, availability, type Limits, nearestDay } from './availability';
import { MonthGridComponent } from './month-grid.component';

/** Chooses a day. Closes with a `Date` that keeps the time of the given one. */
@Component({
  selector: 'date-picker-popover',
  imports: [MonthGridComponent, TranslatePipe],
  template: `
    <h2 class="today">
      <span>{{ currentYear() }}</span> <strong>{{ currentDay() }}</strong>
    </h2>
    <month-grid
      [(view)]="view"
      [(showYears)]="showYears"
      [selected]="day()"
      [isAvailable]="isAvailable()"
      (picked)="selectDate($event)"
      (yearPicked)="selectYear($event)"
    />
    <div class="buttons">
      <button type="button" class="button" (click)="dismissDatePicker()">{{ 'cancel' | translate }}</button>
      <button type="button" class="button main" [disabled]="!isAvailable()(day())" (click)="sendCurrentDate()">
        Ok
      </button>
    </div>
  `,
  styleUrl: './picker-popover.css',
})
export class DatePickerPopoverComponent {
  readonly date = input<Date | null>(null);
  readonly unavailableDates = input<readonly AnyDate[] | null>();
  readonly minDate = input<AnyDate>();
  readonly maxDate = input<AnyDate>();

  readonly screen = inject<Screen<Date>>(Screen);
  readonly #dates = inject(Dates);
  readonly #limits = computed((): Limits => ({
    unavailableDates: this.unavailableDates(),
    minDate: this.minDate(),
    maxDate: this.maxDate(),
  }));
  /**
   * Without a date, the selection starts from today at midnight. Either way the day first passes
   * through `nearestDay` with the limits, so the selection can start on another day than the one
   * given.
   */
  readonly #given = computed(() => {
    const { day, time } = this.date() ? clockAt(this.date()!) : { day: this.#dates.today(), time: '00:00:00' };
    return { day: nearestDay(day, this.#limits()), time };
  });
  /**
   * Both follow `#given`, so a new date or new limits discard what the user selected or browsed
   * to. They are separate so that paging through months leaves the selection alone.
   */
  protected readonly day = linkedSignal(() => this.#given().day);
  protected readonly view = linkedSignal(() => this.#given().day);
  protected readonly showYears = signal(false);
  /**
   * If 2026-03-01 at 15:00:00 was given and the user selects March 9, this is 2026-03-09 at
   * 15:00:00.
   */
  readonly currentDate = computed(() => instantOf(this.day(), this.#given().time));
  protected readonly currentYear = computed(() => this.#dates.format(this.day(), 'yyyy'));
  protected readonly currentDay = computed(() => this.#dates.format(this.day(), 'EEE, d MMM'));
  /**
   * Holds a function from day to boolean, hence the double call in the template. The grid and the
   * Ok button share it, so they agree on what can be chosen.
   */
  protected readonly isAvailable = computed(() => availability(this.#limits()));

  selectDate(day: Day): void {
    this.day.set(day);
  }

  /** Selects the same day in the chosen year, so that the user can confirm at once. */
  selectYear(day: Day): void {
    // The same day may be unavailable in the chosen year, so it is adjusted to the limits first.
    // The view then follows the adjusted day, not the requested one.
    this.day.set(nearestDay(day, this.#limits()));
    this.view.set(this.day());
  }

  dismissDatePicker(): void {
    this.screen.close();
  }

  sendCurrentDate(): void {
    this.screen.close(this.currentDate());
  }
}
