import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { ChoiceListComponent, type ChoiceState } from '#widgets/popovers/choice-list.component';
import { MoneyAmountComponent } from '../inputs/money-amount.component';
import type { FinanceItem } from '../names';

/** The entries that make up a sum. Each opens its own screen. */
@Component({
  selector: 'popover-finances-items',
  imports: [ChoiceListComponent, MoneyAmountComponent, TranslatePipe, ValueFormatPipe],
  template: `
    <h2>{{ 'financial_transactions' | translate }}</h2>
    <choice-list
      [items]="items()"
      [stateOf]="stateOf"
      [attr.aria-label]="'financial_transactions' | translate"
      (chosen)="openDetails($event)"
    >
      <ng-template let-item>
        <span class="entry">
          <span class="day">{{ item.due_date || item.paid_at | valueFormat: 'date' }}</span>
          <span class="description">{{ item.description }}</span>
          <small>{{ item.contact }}</small>
          <money-amount [value]="item.value" />
        </span>
      </ng-template>
    </choice-list>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      inline-size: min(520px, 100vw - 16px);
      max-block-size: min(440px, 70dvh);
    }
    h2 {
      margin: 12px 16px 4px;
      font-size: 14px;
    }
    .entry {
      display: grid;
      flex: 1;
      grid-template: 'day description amount' 20px 'day contact amount' 18px / auto minmax(0, 1fr) auto;
      align-items: center;
      column-gap: 12px;
      min-inline-size: 0;
      font-size: 14px;
    }
    .description,
    small {
      grid-area: description;
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    small {
      grid-area: contact;
    }
    .day,
    small {
      color: var(--ink-second);
      font-variant-numeric: tabular-nums;
    }
    .day {
      grid-area: day;
    }
    money-amount {
      grid-area: amount;
    }
  `,
})
export class PopoverFinancesItemsComponent {
  readonly items = input.required<readonly FinanceItem[]>();

  readonly #navigation = inject(Navigation);
  protected readonly stateOf = (item: FinanceItem): ChoiceState => ({ name: item.description });

  protected async openDetails({ transaction_id, landlord_account_id }: FinanceItem): Promise<void> {
    if (!(await this.#navigation.makeRoom())) return;
    if (transaction_id)
      await this.#navigation.push('financial-transaction-page', { financialTransactionId: transaction_id });
    else await this.#navigation.push('financial-landlord-page', { landlordAccountId: landlord_account_id });
  }
}
