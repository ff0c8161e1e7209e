/*
 * Lays out one transaction as a row: day, text, amount and status. It only displays the state it
 * is given and emits nothing, so selecting is up to the list around it. The day, its brackets and
 * the overdue color are derived from `transaction`, while `usualAccount` is passed on to the text.
 */
import { Component, computed, input } from '@angular/core';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import type { FinancialTransaction } from '../../financial-transaction';
import { dayOfTransaction, isOverdue } from '../../transaction-status';
import { MoneyAmountComponent } from '../money-amount.component';
import { TransactionStatusBubbleComponent } from './transaction-status-bubble.component';
import { TransactionTextComponent } from './transaction-text.component';

/** A transaction in narrow lists. Brackets mark a day of payment that differs from the due date. */
@Component({
  selector: 'transaction-item-mobile',
  imports: [LocalizedDatePipe, MoneyAmountComponent, TransactionStatusBubbleComponent, TransactionTextComponent],
  template: `
    @if (multipleSelectEnabled()) {
      <i class="icon" aria-hidden="true">{{ selected() ? 'check_box' : 'check_box_outline_blank' }}</i>
    }
    @let day = dueDate() | localizedDate: 'dd';
    <time [attr.datetime]="dueDate()">
      <strong>{{ showPaidDate() ? '[' + day + ']' : day }}</strong>
      {{ dueDate() | localizedDate: 'MMM' }}
    </time>
    <transaction-text [transaction]="transaction()" [usualAccount]="usualAccount()" />
    <span class="end">
      <money-amount [plain]="transaction().transaction_type === 'transference'" [value]="transaction().total_value" />
      <transaction-status-bubble [transaction]="transaction()" />
    </span>
  `,
  styleUrl: '../dated-row.css',
  host: { '[class.overdue]': 'transactionOverdue() && !selected()', '[class.selected]': 'selected()' },
})
export class TransactionItemMobileComponent {
  readonly transaction = input.required<FinancialTransaction>();
  readonly selected = input(false);
  /**
   * Shows the checkbox. The row is highlighted by `selected` alone, with or without it.
   */
  readonly multipleSelectEnabled = input(false);
  readonly usualAccount = input<string>();

  protected readonly dueDate = computed(() => dayOfTransaction(this.transaction()));
  /**
   * With a due date of March 5 and March 7 from `dayOfTransaction`, the row shows "[07]". If both
   * are the same day, it shows the day without brackets.
   */
  protected readonly showPaidDate = computed(() => this.dueDate() !== this.transaction().due_date);
  /**
   * The host drops the overdue class while the row is selected, so the two styles don't compete.
   */
  protected readonly transactionOverdue = computed(() => isOverdue(this.transaction()));
}
