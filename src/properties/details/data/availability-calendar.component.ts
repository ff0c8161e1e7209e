/*
 * Draws one month as a grid of weeks and marks the days that fall in unavailable periods. The
 * shown month is a signal, moved by the arrow buttons or a touch swipe; the title and the grid are
 * computed from it. The grid comes from markedDates, a plain function that needs the first day of
 * the month and knows nothing of the component.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Dates } from '#core/dates/dates.service';
import { addDays, addMonths, type Day, firstOfMonth, isWithin, partsOf, weekdayOf } from '#core/dates/day';
import type { UnavailablePeriod } from '../../property';

/**
 * Enough for every month: 31 days that start on the last weekday take 6 + 31 = 37 cells, more than
 * 5 weeks have. A fixed number also keeps the height the same from month to month.
 */
const WEEKS = 6;
/** The width in pixels of a swipe that changes the month. */
const SWIPE = 60;

/**
 * One cell of the grid. A day can be the first and the last at once, through a period of one day
 * or through two periods that meet on it.
 */
export interface MarkedDay {
  day: Day;
  number: number;
  /** A day of another month, which fills the grid. */
  outside: boolean;
  taken: boolean;
  first: boolean;
  last: boolean;
}

/** The weeks of a month. The days of a period are read from its texts, independent of the device's time zone. */
export function markedDates(month: Day, periods: readonly UnavailablePeriod[]): MarkedDay[][] {
  const spans = periods.map(({ initial_date, final_date }) => ({
    from: initial_date.slice(0, 10),
    to: final_date.slice(0, 10),
  }));
  // Goes back to the start of the week. If weekdayOf gives 3, the grid begins 3 days before the
  // month, and its first 3 cells are outside days.
  const start = addDays(month, -weekdayOf(month));
  const mark = (day: Day): MarkedDay => {
    // Compares with `month` itself, so a month that isn't given by its first day would make every
    // cell an outside day.
    const outside = firstOfMonth(day) !== month;
    // Outside days are never marked, even if a period covers them. A period from the 28th to the
    // 3rd thus shows only its first day in one month and only its last day in the next.
    const covering = outside ? [] : spans.filter(({ from, to }) => isWithin(day, from, to));
    return {
      day,
      number: partsOf(day).day,
      outside,
      taken: covering.length > 0,
      first: covering.some(({ from }) => from === day),
      last: covering.some(({ to }) => to === day),
    };
  };
  // Cells are counted on from the start: week 2 with i = 3 is 2 * 7 + 3 = 17 days after it.
  return Array.from({ length: WEEKS }, (_, week) =>
    Array.from({ length: 7 }, (_, i) => mark(addDays(start, week * 7 + i))),
  );
}

/** A calendar with the days on which a property is taken. */
@Component({
  selector: 'kavori-calendar',
  imports: [TranslatePipe],
  template: `
    <header>
      <button
        type="button"
        class="icon-button"
        [attr.aria-label]="'previous_month' | translate"
        (click)="changeMonth(-1)"
      >
        <i class="icon" aria-hidden="true">keyboard_arrow_left</i>
      </button>
      <b aria-live="polite">{{ currentMonth() }}</b>
      <button type="button" class="icon-button" [attr.aria-label]="'next_month' | translate" (click)="changeMonth(1)">
        <i class="icon" aria-hidden="true">keyboard_arrow_right</i>
      </button>
    </header>
    <table [attr.aria-label]="currentMonth()" (pointerdown)="swipeFrom = $event.clientX" (pointerup)="swipeTo($event)">
      <tr>
        @for (name of weekdays(); track $index) {
          <th scope="col">{{ name }}</th>
        }
      </tr>
      @for (week of weeks(); track $index) {
        <tr>
          @for (cell of week; track $index) {
            <td
              [class]="cell.outside ? 'dateNormal' : 'dateMarker'"
              [class.taken]="cell.taken"
              [class.firstMarker]="cell.first"
              [class.lastMarker]="cell.last"
              [attr.aria-current]="cell.day === today ? 'date' : null"
            >
              {{ cell.number }}
              @if (cell.taken) {
                <span class="visually-hidden">{{ 'property_day_taken' | translate }}</span>
              }
            </td>
          }
        </tr>
      }
    </table>
    <p aria-hidden="true">{{ 'property_day_taken' | translate }}</p>
  `,
  styleUrl: './availability-calendar.component.css',
})
export class AvailabilityCalendarComponent {
  readonly unavailableDatesList = input<readonly UnavailablePeriod[]>([]);

  readonly #dates = inject(Dates);
  /**
   * Read once when the component is created, for the starting month and for the cell marked as the
   * current date.
   */
  protected readonly today = this.#dates.today();
  readonly #month = signal(firstOfMonth(this.today));
  /**
   * The horizontal position where the pointer went down, kept for swipeTo.
   */
  protected swipeFrom = 0;

  protected readonly currentMonth = computed(() => this.#dates.format(this.#month(), 'MMMM yyyy'));
  protected readonly weekdays = computed(() => this.#dates.weekdayNames('EEE'));
  protected readonly weeks = computed(() => markedDates(this.#month(), this.unavailableDatesList()));

  protected changeMonth(by: number): void {
    this.#month.update((month) => addMonths(month, by));
  }

  /**
   * A finger that moves from 200 to 120 gives 80, which is over 60, and Math.sign makes it 1: the
   * next month. Moving right gives -1, the previous one. Exactly 60 does nothing, and a mouse is
   * ignored, so that dragging over the table doesn't turn the month.
   */
  protected swipeTo({ clientX, pointerType }: PointerEvent): void {
    const way = this.swipeFrom - clientX;
    if (pointerType === 'touch' && Math.abs(way) > SWIPE) this.changeMonth(Math.sign(way));
  }
}
