import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { FinancialTransactionList } from '../financial-transaction';
import { MoneyAmountComponent } from '../inputs/money-amount.component';

/** What a period begins with, what came in and went out, and what that leaves; below each, what is still expected. */
@Component({
  selector: 'cash-book-sums',
  imports: [MoneyAmountComponent, TranslatePipe],
  template: `
    @for (part of parts(); track part.name) {
      <dl class="card" [class]="part.name" [class.waiting]="!sums()">
        <dt>{{ part.name | translate }}</dt>
        <dd class="sum"><money-amount [value]="part.value" [plain]="part.plain" /></dd>
        @if (part.expected) {
          <dd class="expected">{{ part.expected | translate }} <money-amount plain [value]="part.expectedValue" /></dd>
        }
      </dl>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex: none;
      gap: 12px;
      padding: 12px 16px;
      background: var(--ground);
    }
    dl {
      flex: 1;
      min-inline-size: 0;
      margin: 0;
      padding: 10px 14px;
    }
    dd {
      margin: 0;
    }
    dt,
    .expected {
      color: var(--ink-second);
      font-size: 12px;
      line-height: 18px;
    }
    .expected money-amount {
      font-weight: 550;
    }
    :not(.cash_book_balance) > .expected money-amount {
      color: inherit;
    }
    .sum {
      font-size: 19px;
      font-weight: 650;
      line-height: 26px;
    }
    .waiting money-amount {
      visibility: hidden;
    }
    @media (max-width: 719px) {
      :host {
        gap: 0;
        padding: 0 6px;
        border-block-end: 1px solid var(--line);
      }
      dl {
        padding: 8px 0 8px 10px;
        border: 0;
        background: none;
      }
      .previous_balance {
        display: none;
      }
      .sum {
        font-size: 14px;
        line-height: 20px;
      }
      .expected {
        display: grid;
        font-size: 11px;
        line-height: 15px;
      }
    }
  `,
})
export class CashBookSumsComponent {
  /** Undefined while they are on their way. */
  readonly sums = input.required<Omit<FinancialTransactionList, 'transactions'> | undefined>();
  /** Without a period there is nothing that balances could be of. */
  readonly withBalances = input(true);

  protected readonly parts = computed(() => {
    const { totals, previous_balance, previous_predicted_balance, balances } = this.sums() ?? {};
    const last = balances?.at(-1);
    const flow = [
      {
        name: 'financial_revenues',
        value: totals?.income,
        expected: 'not_received',
        expectedValue: totals?.income_pending,
        plain: false,
      },
      {
        name: 'financial_expenses',
        value: totals?.expense,
        expected: 'not_paid',
        expectedValue: totals?.expense_pending,
        plain: false,
      },
    ];
    if (!this.withBalances()) return flow;
    return [
      { name: 'previous_balance', value: previous_balance, expected: '', expectedValue: 0, plain: true },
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
