import { NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, Component, computed, input, model, type ModelSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Day } from '#core/dates/day';
import { ScreenType, screenType } from '#core/environment/screen-type';
import { DateTimePickerComponent } from '#widgets/dates/date-time-picker.component';
import { DayFieldComponent } from '#widgets/dates/day-field.component';
import { InputTimePickerComponent } from '#widgets/dates/input-time-picker.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { ChoiceFieldComponent } from '#widgets/forms/choice-field.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { errorsByField, type Fault } from './faults';

/** Fields for start, duration and end. The host calculates one from the others. */
@Component({
  selector: 'term-fields, contract-date-controls',
  imports: [
    ChoiceFieldComponent,
    DateTimePickerComponent,
    DayFieldComponent,
    InputFieldComponent,
    InputTimePickerComponent,
    NgTemplateOutlet,
    SwitchFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './term-fields.component.html',
  styleUrl: './blocks.css',
  styles: `
    .moment {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: 12px;
    }
  `,
})
export class TermFieldsComponent {
  /** Null while the field has no complete date. */
  readonly startAt = model.required<Day | null>();
  readonly endAt = model<Day | null>(null);
  /** Such as "14:00". Without them the time fields are hidden. */
  readonly startTime = model('');
  readonly endTime = model('');
  readonly duration = model.required<number | null>();
  /** "month", "day" or "year"; '' if the duration counts something else, such as installments. */
  readonly durationType = model('');
  /** With several units the user chooses one; otherwise the unit is shown after the number. */
  readonly units = input<readonly string[]>([]);
  /** A translation key. */
  readonly durationLabel = input('duration');
  /** The default mask allows three digits. */
  readonly durationMask = input('days');
  readonly hasFinish = input(true, { transform: booleanAttribute });
  readonly indeterminate = model(false);
  readonly offersIndeterminate = input(true, { transform: booleanAttribute });
  /** Faults at "duration" are shown at that field. */
  readonly faults = input<readonly Fault[]>([]);

  protected readonly errors = computed(() => errorsByField(this.faults()));
  protected readonly desktop = computed(() => screenType() === ScreenType.desktop);
  /** A translation key, which the field translates itself. */
  protected readonly suffix = computed(() => {
    const unit = this.units().length > 1 ? '' : this.durationType();
    return unit && `duration_unit_${unit}${(this.duration() ?? 0) > 1 ? 's' : ''}`;
  });

  protected momentOf(day: Day | null, time: string): string | null {
    return day && `${day}T${time}:00`;
  }

  protected setMoment(moment: string | null, day: ModelSignal<Day | null>, time: ModelSignal<string>): void {
    if (!moment) return;
    day.set(moment.slice(0, 10));
    time.set(moment.slice(11, 16));
  }
}
