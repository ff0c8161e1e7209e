/*
 * Shows the start and end of a range in two date fields and reports a change of either one. It
 * keeps no copy of the range, so the host must pass the changed range back in.
 */
import { Component, input, output } from '@angular/core';
import { InputDatePickerComponent } from '#widgets/dates/input-date-picker.component';
import type { DayRange } from './agreement-rows';

/** Two date fields for the range of a list. Emits only complete dates. */
@Component({
  selector: 'list-range',
  imports: [InputDatePickerComponent],
  template: `
    <i class="icon" aria-hidden="true">event</i>
    @defer (on immediate) {
      <input-date-picker
        label="start_date"
        [value]="range().start"
        (valueChange)="$event && changed.emit({ start: $event })"
      />
      <input-date-picker
        label="end_date"
        [value]="range().end"
        (valueChange)="$event && changed.emit({ end: $event })"
      />
    }
  `,
  styles: `
    :host {
      display: grid;
      flex: none;
      grid-template-columns: auto repeat(2, minmax(0, 1fr));
      align-items: start;
      gap: 8px;
      padding: 0 16px 12px;
    }
    .icon {
      align-self: center;
      color: var(--ink-quiet);
    }
    @media (max-width: 1023px) {
      :host {
        padding-block-start: 12px;
      }
    }
  `,
})
export class ListRangeComponent {
  readonly range = input.required<DayRange>();
  /**
   * Has only the end that changed, such as `start` alone. The receiver fills in the other one, as
   * `onDateRangeChanged` does. A cleared field emits nothing.
   */
  readonly changed = output<Partial<DayRange>>();
}
