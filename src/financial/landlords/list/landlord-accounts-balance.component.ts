/*
 * Displays three amounts that the parent passes in and calculates nothing itself. The total alone
 * decides whether the block counts as waiting: while it is undefined, the amounts are hidden but
 * keep their space, so the labels stay in place when the numbers arrive. A total of 0 is a real
 * value and is shown.
 */
import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { MoneyAmountComponent } from '../../inputs/money-amount.component';

/** The sums of the positive and negative balances, and their total. */
@Component({
  selector: 'landlord-accounts-balance',
  imports: [MoneyAmountComponent, TranslatePipe],
  template: `
    <dl [class.waiting]="total() === undefined">
      <div>
        <dt>{{ 'landlords_credit' | translate }}</dt>
        <dd><money-amount [value]="totalCreditBalance()" /></dd>
      </div>
      <div>
        <dt>{{ 'landlords_debit' | translate }}</dt>
        <dd><money-amount [value]="totalDebitBalance()" /></dd>
      </div>
      <div>
        <dt>{{ 'total_balance' | translate }}</dt>
        <dd><money-amount plain [value]="total()" /></dd>
      </div>
    </dl>
  `,
  styles: `
    dl {
      display: flex;
      flex-wrap: wrap;
      justify-content: space-between;
      gap: 4px 12px;
      margin: 0;
      padding: 10px 16px;
      border-block-end: 1px solid var(--line);
      background: var(--ground);
    }
    dt {
      color: var(--ink-second);
      font-size: 12px;
      line-height: 18px;
    }
    dd {
      margin: 0;
      font-size: 14px;
      font-weight: 650;
    }
    div:last-child {
      text-align: end;
    }
    .waiting money-amount {
      visibility: hidden;
    }
  `,
})
export class LandlordAccountsBalanceComponent {
  /** Undefined while loading. */
  readonly total = input<number>();
  /**
   * Has no influence on the waiting state: as long as the total is missing, this amount stays
   * hidden even if it is set.
   */
  readonly totalCreditBalance = input<number>();
  readonly totalDebitBalance = input<number>();
}
