import { booleanAttribute, Component, input, output } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import type { Day } from '#core/dates/day';
import { InputDatePickerComponent } from '#widgets/dates/input-date-picker.component';

/** The date of an entry, bound to a form's `field` or to `date`. Null while the typed text is no date. */
@Component({
  selector: 'transaction-date-input',
  imports: [InputDatePickerComponent],
  template: `
    <input-date-picker
      [label]="label()"
      [helperText]="helperText()"
      [formField]="field()"
      [value]="date() ?? null"
      [required]="true"
      [disabled]="disabled()"
      (valueChange)="setDate.emit($event)"
    />
  `,
  styles: `
    :host {
      display: block;
    }
  `,
})
export class TransactionDateInputComponent {
  readonly date = input<Day | null>();
  readonly field = input<FieldTree<Day | null>>();
  /** Translation keys. */
  readonly label = input('transaction_date');
  readonly helperText = input('');
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly setDate = output<Day | null>();
}
