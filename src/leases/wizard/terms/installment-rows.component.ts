/*
 * Shows one row of amount, due date and description for each installment and hands edits back
 * through a two-way model. A row is locked once it has an invoice or the whole component is
 * disabled, while fixed locks amounts alone. Cleared fields come back as 0 or an empty text, never
 * as null, so whoever validates the list has to look for those values.
 */
import { Component, input, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Day } from '#core/dates/day';
import { DayFieldComponent } from '#widgets/dates/day-field.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { InputValueCurrencyComponent } from '#widgets/fields/input-value-currency.component';
import type { VacationRentalInstallment } from '../../lease';

/** Editable installments of a stay's price, or of what a tenant owes at the end of a lease. */
@Component({
  selector: 'installment-rows',
  imports: [DayFieldComponent, InputFieldComponent, InputValueCurrencyComponent, TranslatePipe],
  template: `
    @for (part of installments(); track $index) {
      @let locked = disabled() || !!part.invoice_id;
      <div class="fields" role="group" [attr.aria-label]="'installment_number' | translate: { number: $index + 1 }">
        <input-value-currency
          [label]="'installment_number' | translate: { number: $index + 1 }"
          [required]="part.value > 0 || installments().length > 1"
          [allowNegative]="part.value < 0"
          [disabled]="locked || fixed()"
          [helperText]="part.invoice_id ? ('installment_invoiced' | translate) : ''"
          [value]="part.value || null"
          (valueChange)="change($index, { value: +($event ?? 0) })"
        />
        <day-field
          label="maturity"
          [required]="true"
          [disabled]="locked"
          [minDate]="locked ? null : minDate()"
          [value]="part.due_date || null"
          (valueChange)="change($index, { due_date: $event ?? '' })"
        />
        <input-field
          class="half"
          [label]="'description' | translate"
          [disabled]="locked"
          [value]="part.description"
          (valueChange)="change($index, { description: '' + ($event ?? '') })"
        />
      </div>
    }
  `,
  styleUrl: '../../inputs/blocks.css',
})
export class InstallmentRowsComponent {
  readonly installments = model.required<VacationRentalInstallment[]>();
  /**
   * Applies to unlocked rows only, so that an invoiced installment may keep an earlier date.
   */
  readonly minDate = input<Day | null>(null);
  readonly disabled = input(false);
  /** The services count the amounts. */
  readonly fixed = input(false);

  /**
   * Builds a new array with a new object at the index, because a signal reports a change only when
   * its value is a different reference; editing the part in place would not reach the parent.
   * Fields outside changes, such as invoice_id, are kept. An index outside the list makes with()
   * throw.
   */
  protected change(index: number, changes: Partial<VacationRentalInstallment>): void {
    this.installments.update((parts) => parts.with(index, { ...parts[index]!, ...changes }));
  }
}
