import { Component, computed, input } from '@angular/core';
import { type TransactionType, transactionTypes } from '#core/user/user-rules';
import type { FinancialTransactionList } from '../financial-transaction';
import { type SumCard, SumCardsComponent } from '../inputs/sum-cards.component';

/** The opening balance, income, expenses and closing balance of a period, each with the expected amount below. */
@Component({
  selector: 'cash-book-sums',
  imports: [SumCardsComponent],
  template: `<sum-cards [parts]="parts()" [waiting]="!sums()" />`,
})
export class CashBookSumsComponent {
  /** Undefined while loading. */
  readonly sums = input.required<Omit<FinancialTransactionList, 'transactions'> | undefined>();
  /** The transaction types that the user may see. Transfers out of the agency count as expenses. */
  readonly kinds = input<readonly TransactionType[]>(transactionTypes);
  /** False without a period, as balances need one. */
  readonly withBalances = input(true);

  protected readonly parts = computed((): SumCard[] => {
    const { totals, previous_balance, previous_predicted_balance, balances } = this.sums() ?? {};
    const last = balances?.at(-1);
    const flow = [
      {
        name: 'financial_revenues',
        value: totals?.income,
        expected: 'not_received',
        expectedValue: totals?.income_pending,
      },
      {
        name: 'financial_expenses',
        value: totals?.expense,
        expected: 'not_paid',
        expectedValue: totals?.expense_pending,
      },
    ];
    const kinds = this.kinds();
    if (!this.withBalances() || kinds.length < transactionTypes.length)
      return flow.filter((_, i) => (i ? kinds.some((kind) => kind !== 'income') : kinds.includes('income')));
    return [
      { name: 'previous_balance', value: previous_balance, plain: true, minor: true },
      ...flow,
      {
        name: 'cash_book_balance',
        value: last?.balance ?? previous_balance,
        expected: 'cash_book_predicted',
        expectedValue: last?.predicted_balance ?? previous_predicted_balance,
        plain: true,
      },
    ];
  });
}
