/*
 * Edits how an entry repeats, and asks how far an update of a repeated entry should reach. The
 * component writes each change into the `transaction` model and derives the rest from it:
 * `repeat_type` decides whether the number of installments and their sum are shown, and which
 * translation keys the frequencies get. The dialog function is independent of the component and
 * gets its `Dialogs` from the caller.
 */
import { Component, computed, input, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Dialogs } from '#core/dialogs/dialogs.service';
import { toCents } from '#core/money/money';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { type RepeatFrequency, repeatFrequencies } from '../../financial-enums';
import type { FinancialEntry } from '../../financial-transaction';
import type { RepeatOptions } from '../../financial-transactions.service';

/**
 * The fields this component reads or changes. The generic type keeps the rest of the caller's
 * entry intact.
 */
type Repeated = Pick<FinancialEntry, 'repeat_type' | 'repeat_frequency' | 'repeat_total' | 'value'>;

/** Asks whether to change only this entry or also the following ones. Returns undefined if the user cancels. */
export async function confirmRepeatTransactionOnUpdate(
  dialogs: Dialogs,
  message: string,
): Promise<Pick<RepeatOptions, 'update_all'> | undefined> {
  const choices = [
    { name: 'transaction_update_this_only', value: false },
    { name: 'transaction_update_this_and_next', value: true },
  ];
  const style = 'transaction-confirm-repeat';
  const all = await dialogs.choose(
    { title: 'attention!', message, yes: 'transaction_btn_update', style },
    choices,
    false,
  );
  // Compared with undefined because false is a real answer: it means this entry only and gives
  // `update_all: null`. Testing for a falsy value would treat that answer as a cancel.
  return all === undefined ? undefined : { update_all: all ? 'true' : null };
}

/** Frequency and number of installments of a repeated entry. */
@Component({
  selector: 'transaction-repeat',
  imports: [InputFieldComponent, SelectFieldComponent, TranslatePipe, ValueFormatPipe],
  template: `
    @let entry = transaction();
    @if (inInstallments()) {
      <input-field
        name="repeat_total"
        mask="days"
        min="1"
        max="999"
        required
        select
        [label]="'transaction_installments' | translate"
        [value]="entry.repeat_total"
        [disabled]="disabled()"
        (valueChange)="change({ repeat_total: $event === null ? null : +$event })"
      />
    }
    <select-field
      [label]="'transaction_frequency' | translate"
      [items]="frequencies()"
      [value]="prefix() + (entry.repeat_frequency || 'monthly')"
      [disabled]="disabled()"
      (chosen)="change({ repeat_frequency: $event.frequency })"
    />
    @if (inInstallments() && total()) {
      <p>
        {{ entry.repeat_total }} × {{ entry.value | valueFormat: 'currency' }} =
        <strong>{{ total() | valueFormat: 'currency' }}</strong>
      </p>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      gap: 8px 12px;
    }
    input-field {
      flex: 1 1 88px;
    }
    select-field {
      flex: 2 1 120px;
    }
    p {
      flex: 0 0 100%;
      margin: 0;
      color: var(--ink-second);
      font-variant-numeric: tabular-nums;
    }
  `,
})
export class TransactionRepeatComponent<T extends Repeated> {
  readonly transaction = model.required<T>();
  readonly disabled = input(false);

  /**
   * Anything but "recurrent" counts as installments, even an entry without a type.
   */
  protected readonly inInstallments = computed(() => this.transaction().repeat_type !== 'recurrent');
  /**
   * Goes before the frequency both in the names of the items and in the selected value, for
   * example "installment_monthly". The two have to match for the field to find its selection.
   */
  protected readonly prefix = computed(() => (this.inInstallments() ? 'installment_' : 'recurrent_'));
  protected readonly frequencies = computed((): { name: string; frequency: RepeatFrequency }[] =>
    repeatFrequencies.map((frequency) => ({ name: this.prefix() + frequency, frequency })),
  );
  /**
   * An emptied number of installments counts as 0, which makes the total 0 and hides the line with
   * the sum. For 12 installments of 150 it reads 1800. The product goes through `toCents` because
   * fractions aren't exact in floating point: 0.1 × 3 gives 0.30000000000000004.
   */
  protected readonly total = computed(() => toCents(this.transaction().value * (this.transaction().repeat_total ?? 0)));

  protected change(changes: Partial<Repeated>): void {
    this.transaction.update((entry) => ({ ...entry, ...changes }));
  }
}
