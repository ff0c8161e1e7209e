import { Component, inject, input } from '@angular/core';
import type { Day } from '#core/dates/day';
import { Screen } from '#core/navigation/screen';
import type { AnyDate } from './availability';
import { CalendarDayPickerComponent } from './calendar-day-picker.component';

/** The calendar of a date field that can also be typed into. Closes with the day as a `Date`. */
@Component({
  selector: 'calendar-popover',
  imports: [CalendarDayPickerComponent],
  template: `
    <calendar-day-picker
      [viewDate]="selected()"
      [selected]="selected()"
      [minDate]="minDate()"
      [maxDate]="maxDate()"
      (onDayClick)="screen.close($event)"
      (onBackdropClick)="screen.close()"
    />
  `,
  styles: `
    :host {
      display: block;
      padding: 12px;
    }
  `,
})
export class CalendarPopoverComponent {
  readonly selected = input<Day | null>(null);
  readonly minDate = input<AnyDate>();
  readonly maxDate = input<AnyDate>();
  readonly screen = inject<Screen<Date>>(Screen);
}
