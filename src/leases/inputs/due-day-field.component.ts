import { Component, input, model } from '@angular/core';
import { ChoiceFieldComponent } from '#widgets/forms/choice-field.component';
import { dueDays } from '../lease-enums';
import type { FieldErrors } from './faults';

/** A select field for a day of the month: "1" to "30" or the last day. */
@Component({
  selector: 'due-day-field',
  imports: [ChoiceFieldComponent],
  template: `
    <choice-field [label]="label()" [options]="days" [disabled]="disabled()" [errors]="errors()" [(value)]="value" />
  `,
  styles: ':host { display: block }',
})
export class DueDayFieldComponent {
  readonly value = model.required<string>();
  /** A translation key. */
  readonly label = input('due_day');
  readonly disabled = input(false);
  readonly errors = input<FieldErrors>([]);
  protected readonly days = dueDays;
}
