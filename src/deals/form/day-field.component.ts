import { booleanAttribute, Component, computed, input, output } from '@angular/core';
import { type Day, toDay } from '#core/dates/day';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { DateTimePickerComponent } from '#widgets/dates/date-time-picker.component';
import { InputDatePickerComponent } from '#widgets/dates/input-date-picker.component';

/**
 * A date field: typed on desktops, picked on other screens. It emits complete dates only, and always shows the parent's
 * value.
 */
@Component({
  selector: 'day-field',
  imports: [DateTimePickerComponent, InputDatePickerComponent],
  template: `
    @if (isDesktop()) {
      <input-date-picker
        [label]="label()"
        [date]="day()"
        [minDate]="minDate()"
        [maxDate]="maxDate()"
        [disabled]="disabled()"
        [allowBlankField]="clearable()"
        (emitDate)="pick($event)"
      />
    } @else {
      <date-time-picker
        [dateDefault]="true"
        [showLabel]="true"
        [showHour]="false"
        [showClearDate]="clearable()"
        [label]="label()"
        [date]="day()"
        [minDate]="minDate()"
        [maxDate]="maxDate()"
        [disabled]="disabled()"
        (emitDate)="pick($event)"
      />
    }
  `,
  styles: `
    :host {
      display: block;
      min-inline-size: 0;
    }
  `,
})
export class DayFieldComponent {
  readonly day = input.required<Day | null>();
  /** A translated text. */
  readonly label = input.required<string>();
  readonly minDate = input<Day>();
  readonly maxDate = input<Day>();
  readonly disabled = input(false);
  readonly clearable = input(false, { transform: booleanAttribute });
  readonly picked = output<Day | null>();

  protected readonly isDesktop = computed(() => screenType() === ScreenType.desktop);

  protected pick(date: Date | null): void {
    const day = date && toDay(date);
    if (day !== this.day()) this.picked.emit(day);
  }
}
