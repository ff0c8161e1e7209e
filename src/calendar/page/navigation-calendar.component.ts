/*
 * Draws a month grid with the entries of the active day below it, and reports what the user does.
 * It keeps no date of its own: the grid moves only when the parent answers an output with a new
 * activeDate. Swipes and the grid's own month change both end in afterSwipe, while a picked day
 * goes out unchanged through onClickDay.
 */
import { Component, computed, input, output } from '@angular/core';
import { addMonths, type Day, firstOfMonth } from '#core/dates/day';
import { MonthGridComponent } from '#widgets/dates/month-grid.component';
import { type CalendarEntry, entriesOn } from '../calendar-entry';
import { DayEntriesComponent } from '../grid/day-entries.component';
import { SwipesDirective } from './swipes.directive';

/** The small month below the title, for choosing another month or day. It marks days that have entries. */
@Component({
  selector: 'navigation-calendar',
  imports: [DayEntriesComponent, MonthGridComponent, SwipesDirective],
  template: `
    <div id="navigation-calendar" (swiped)="swipeCalendar($event)">
      <month-grid
        [view]="activeDate()"
        [selected]="activeDate()"
        [isMarked]="isMarked()"
        (viewChange)="follow($event)"
        (picked)="onClickDay.emit($event)"
      />
      <day-entries [entries]="ofDay()" (opened)="opened.emit($event)" />
    </div>
    <div class="backdrop-clear" aria-hidden="true" (click)="afterClickBackdrop.emit(true)"></div>
  `,
  styles: `
    #navigation-calendar {
      position: relative;
      z-index: 5;
      display: grid;
      justify-content: center;
      gap: 8px;
      padding: 8px 12px 12px;
      background: var(--card);
      box-shadow: var(--shadow);
    }
    day-entries {
      contain: inline-size;
      max-block-size: 104px;
      overflow: auto;
    }
    .backdrop-clear {
      position: absolute;
      inset: 0;
      z-index: 4;
    }
    @media (min-width: 1024px) {
      #navigation-calendar {
        position: absolute;
        inset: 4px auto auto 280px;
        border-radius: var(--corner-card);
      }
    }
  `,
})
export class NavigationCalendarComponent {
  readonly activeDate = input.required<Day>();
  readonly calendarEvents = input<readonly CalendarEntry[]>([]);
  /** Emits a day of another month that is now shown: its first day after a swipe. */
  readonly afterSwipe = output<Day>();
  readonly onClickDay = output<Day>();
  readonly afterClickBackdrop = output<true>();
  readonly opened = output<CalendarEntry>();

  protected readonly ofDay = computed(() => entriesOn(this.activeDate(), this.calendarEvents()));
  /**
   * Gives the grid a function, and a new one whenever the entries change, so that the marks are
   * worked out again. Days are texts such as 2026-03-10, whose alphabetical order is also their
   * order in time. An entry from 2026-03-09 to 2026-03-11 marks both ends and the day between.
   */
  protected readonly isMarked = computed(() => {
    const entries = this.calendarEvents();
    return (day: Day) => entries.some(({ first, last }) => first <= day && day <= last);
  });

  /**
   * Counts from the first of the month, so a long month can't run past the end of a shorter one:
   * 2026-03-31 with 1 gives 2026-03-01 and then 2026-04-01.
   */
  protected swipeCalendar(months: number): void {
    this.afterSwipe.emit(addMonths(firstOfMonth(this.activeDate()), months));
  }

  /**
   * Lets through only a day of another month; a change of view within the month shown would make
   * the parent act for nothing.
   */
  protected follow(day: Day): void {
    if (firstOfMonth(day) !== firstOfMonth(this.activeDate())) this.afterSwipe.emit(day);
  }
}
