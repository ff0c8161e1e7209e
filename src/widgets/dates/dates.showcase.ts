/*
 * Shows the date and time widgets side by side in their different modes, with outputs that print
 * the resulting values. Several fields are bound to the same signal, so a change in one appears in
 * the others and reveals whether they read and write the same format. Other fields belong to a
 * form with validation, or get their date from the screen and report changes back by event. The
 * period is chosen in a modal that is opened from a button.
 */
import { Component, inject, signal } from '@angular/core';
import { form, FormField, required } from '@angular/forms/signals';
import type { Day } from '#core/dates/day';
import { addDays, toDate } from '#core/dates/day';
import { Dates } from '#core/dates/dates.service';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { RelativeTimePipe } from '#core/pipes/relative-time.pipe';
import { Navigation } from '#core/navigation/navigation.service';
import { CalendarDayPickerComponent } from './calendar-day-picker.component';
import { DateTimePickerComponent } from './date-time-picker.component';
import { availableDay, InputDatePickerComponent } from './input-date-picker.component';
import { InputTimePickerComponent } from './input-time-picker.component';
import { PeriodPickerModalComponent, type PickedPeriod } from './period-picker-modal.component';

/**
 * The `data-name` attributes give the printed values stable names, apart from the labels around
 * them.
 */
@Component({
  selector: 'dates-showcase',
  imports: [
    CalendarDayPickerComponent,
    DateTimePickerComponent,
    FormField,
    InputDatePickerComponent,
    InputTimePickerComponent,
    LocalizedDatePipe,
    RelativeTimePipe,
  ],
  template: `
    <h2>Typed</h2>
    <section>
      <input-date-picker label="Due date" [(value)]="day" />
      <input-date-picker label="In a form" [formField]="lease.starts" />
      <input-date-picker label="Required" [required]="true" />
      <input-date-picker label="The next ten days" [minDate]="today" [maxDate]="inTenDays" [(value)]="limited" />
      <input-date-picker label="Kept by the screen" [date]="kept()" (emitDate)="kept.set($event)" />
      <input-date-picker placeholder="end_date" format="mediumDate" [noLines]="true" [(value)]="day" />
      <input-date-picker label="With the month's name" format="mediumDate" [(value)]="day" />
      <input-date-picker label="Disabled" [disabled]="true" [(value)]="day" />
    </section>
    <p>
      Due <output data-name="day">{{ day() }}</output>, starts
      <output data-name="starts">{{ lease().value().starts }}</output>, kept
      <output data-name="kept">{{ kept() | localizedDate: 'yyyy-MM-dd' }}</output>
    </p>

    <h2>Tapped</h2>
    <section>
      <date-time-picker label="Visit" [showLabel]="true" [(value)]="visit" />
      <date-time-picker
        label="Due date"
        [showLabel]="true"
        [showHour]="false"
        [dateDefault]="true"
        [removeTimezone]="true"
        [showClearDate]="true"
        [(value)]="day"
      />
      <date-time-picker label="In a form" [showLabel]="true" [showHour]="false" [formField]="lease.ends" />
      <date-time-picker placeholder="start_date" [showHour]="false" [unavailableDates]="taken" />
      <date-time-picker label="Disabled" [showLabel]="true" [disabled]="true" [(value)]="visit" />
      <input-time-picker label="Its time" [(value)]="visit" />
      <input-time-picker placeholder="hour" [noLines]="true" [(value)]="visit" />
      <input-time-picker label="End" dateWithoutTimezone [date]="end()" (emitDate)="end.set($event)" />
    </section>
    <p>
      Visit <output data-name="visit">{{ visit() }}</output>, {{ visit() | relativeTime }}
    </p>

    <h2>Period</h2>
    <button type="button" class="button" (click)="choosePeriod()">Choose a period</button>
    <output data-name="period">{{ period()?.startDate }} {{ period()?.endDate }}</output>

    <h2>Calendar</h2>
    <calendar-day-picker class="card" [unavailableDates]="taken" (onDayClick)="kept.set($event)" />
  `,
  styles: `
    section {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(240px, 1fr));
      gap: 16px;
      max-inline-size: 900px;
    }
    calendar-day-picker {
      display: inline-block;
      padding: 12px;
    }
  `,
})
export class DatesShowcase {
  readonly #navigation = inject(Navigation);
  /**
   * Read once on creation. The limits and the taken days below derive from it, so they stay
   * consistent with each other even if the page is open past midnight.
   */
  protected readonly today = inject(Dates).today();
  protected readonly inTenDays = addDays(this.today, 10);
  /**
   * The third, fourth and fifth day from today, as `Date` objects, whereas `minDate` and `maxDate`
   * above get day texts. This way both forms of `AnyDate` are in use.
   */
  protected readonly taken = [3, 4, 5].map((days) => toDate(addDays(this.today, days)));
  /**
   * Shared by typed fields and by a tapped one. The tapped field needs `showHour` set to false, or
   * it would write an instant here instead of a day.
   */
  protected readonly day = signal<Day | null>('2026-03-01');
  /**
   * The typed field writes a complete day here even if it lies outside the limits. The limits then
   * appear as a validation error of the field.
   */
  protected readonly limited = signal<Day | null>(null);
  /**
   * A leap day, so moving only the year can lead to a date that doesn't exist. Both the typed
   * field and the calendar at the bottom write here.
   */
  protected readonly kept = signal<Date | null>(toDate('2028-02-29'));
  /**
   * An instant in UTC. The date picker and the time fields edit the same text, so changing the
   * hour in one must leave the day in the other intact.
   */
  protected readonly visit = signal<string | null>('2026-03-01T18:30:00.000Z');
  /**
   * Starts as a text and is replaced by whatever the field emits, hence the two types.
   */
  protected readonly end = signal<string | Date>('2026-03-01T15:00:00Z');
  protected readonly period = signal<PickedPeriod | undefined>(undefined);
  /**
   * The form has no copy of its own: it edits this record, so setting the signal would also change
   * the fields.
   */
  readonly #record = signal<{ starts: Day | null; ends: Day | null }>({ starts: '2026-01-31', ends: null });
  /**
   * `starts` begins with a valid day, since 2026-01-31 is within the limits. `ends` begins empty
   * and therefore fails `required` until a day is picked.
   */
  protected readonly lease = form(this.#record, (path) => {
    required(path.starts);
    required(path.ends);
    availableDay(path.starts, () => ({ minDate: '2020-01-01', maxDate: '2030-12-31' }));
  });

  protected async choosePeriod(): Promise<void> {
    // Before the first choice there is no period, so both dates are undefined. Later the modal
    // opens with the previous period.
    const { startDate, endDate } = this.period() ?? {};
    const chosen = await this.#navigation.openModal(PeriodPickerModalComponent, { startDate, endDate });
    // Closing the modal without a choice keeps the old period.
    if (chosen) this.period.set(chosen);
  }
}
