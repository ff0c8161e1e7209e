/*
 * Renders the row that separates the days in a landlord's list of entries. The date decides its
 * own colour by comparison with today, while the predicted flag adds a separate label, so a
 * heading can have one without the other. The balance is optional and stands at the far end of the
 * row.
 */
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Dates } from '#core/dates/dates.service';
import type { Day } from '#core/dates/day';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { MoneyAmountComponent } from '../../inputs/money-amount.component';

/** The heading of a day: its date and closing balance. */
@Component({
  selector: 'landlord-transactions-group',
  imports: [LocalizedDatePipe, MoneyAmountComponent, TranslatePipe],
  template: `
    <time [class.date-predicted]="date() > today" [attr.datetime]="date()">{{
      date() | localizedDate: 'd MMM y'
    }}</time>
    @if (predicted()) {
      <span class="date-predicted">{{ 'cash_book_predicted' | translate }}</span>
    }
    @if (balance() !== undefined) {
      <span class="balance">{{ 'balance_day' | translate }} <money-amount plain [value]="balance()" /></span>
    }
  `,
  styles: `
    :host {
      display: flex;
      gap: 8px;
      margin: -12px -16px -4px;
      padding: 8px 16px;
      background: var(--ground);
      box-shadow:
        inset 0 1px var(--line),
        inset 0 -1px var(--line);
      color: var(--ink);
    }
    .date-predicted {
      color: var(--waiting);
    }
    span {
      font-weight: 400;
    }
    .balance {
      /* Above the amounts, which leave room for a button. */
      margin-inline: auto calc(var(--button) - 6px);
      color: var(--ink-second);
    }
    money-amount {
      font-weight: 600;
    }
  `,
})
export class LandlordTransactionsGroupComponent {
  readonly date = input.required<Day>();
  /**
   * Without a value the heading shows no balance. A balance of 0 is shown, because the template
   * compares with undefined instead of testing for truth.
   */
  readonly balance = input<number>();
  /** Whether the day's entries are only expected. */
  readonly predicted = input(false);
  /**
   * Read once, when the component is created. The template compares it by >, so Day values must
   * sort in time order, and today itself doesn't count as future.
   */
  protected readonly today = inject(Dates).today();
}
