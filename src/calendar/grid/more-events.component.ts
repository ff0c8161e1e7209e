/*
 * Shows a day's heading above its list of entries, in a popover that `CalendarGridComponent`
 * opens. A chosen entry travels from the list through `screen.close` back to the grid, which then
 * emits it as opened. The width constant is shared with the grid, whose placement is right only
 * while the popover really has that width.
 */
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Dates } from '#core/dates/dates.service';
import type { Day } from '#core/dates/day';
import { Screen } from '#core/navigation/screen';
import type { CalendarEntry } from '../calendar-entry';
import { DayEntriesComponent } from './day-entries.component';

/** In pixels. */
export const MORE_EVENTS_WIDTH = 320;

/** Lists all entries of a day when its cell is too small for them. Closes with the chosen entry. */
@Component({
  selector: 'more-events',
  imports: [DayEntriesComponent, TranslatePipe],
  template: `
    <header>
      @let isToday = day() === dates.today();
      <h2>
        <span class="number" [class.more-events-today]="isToday">{{ dates.format(day(), 'dd') }}</span>&ngsp;<span
          class="name"
          [class.more-events-today]="isToday"
          >{{ dates.format(day(), 'EEEE') }}</span
        >
      </h2>
      <button type="button" class="icon-button" [attr.aria-label]="'close' | translate" (click)="screen.close()">
        <i class="icon" aria-hidden="true">close</i>
      </button>
    </header>
    <day-entries [entries]="entries()" (opened)="screen.close($event)" />
  `,
  styles: `
    :host {
      display: block;
      inline-size: ${MORE_EVENTS_WIDTH}px;
      max-inline-size: 100%;
    }
    header {
      display: flex;
      align-items: center;
      justify-content: space-between;
      padding: 8px 8px 4px 16px;
    }
    h2 {
      margin: 0;
      font-size: 17px;
    }
    .name {
      color: var(--ink-second);
      font-size: 14px;
      font-weight: 450;
    }
    .more-events-today {
      color: var(--link);
    }
    day-entries {
      max-block-size: 50dvh;
      padding: 4px 12px 12px;
      overflow: auto;
    }
  `,
})
export class MoreEventsComponent {
  /**
   * Compared as text with today's date to color the heading, which shows the two-digit day and the
   * full weekday name.
   */
  readonly day = input.required<Day>();
  /**
   * Already narrowed to the day by the grid when it opens the popover.
   */
  readonly entries = input.required<readonly CalendarEntry[]>();
  /**
   * The close button passes no value, which the grid takes as no choice.
   */
  readonly screen = inject<Screen<CalendarEntry>>(Screen);
  protected readonly dates = inject(Dates);
}
