/*
 * Shows finance items as a list with date, contact, description and amount, and leads from a
 * chosen item to its own page. The items come in as an input and are shown in the order given. A
 * choice goes to openDetails, which first asks the navigation to make room and then pushes one of
 * two pages, depending on which key the item carries.
 */
import { DecimalPipe } from '@angular/common';
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { ChoiceListComponent, type ChoiceState } from '#widgets/popovers/choice-list.component';
import type { FinanceItem } from '../names';

/** The entries that make up a sum. Each opens its own screen. */
@Component({
  selector: 'popover-finances-items',
  imports: [ChoiceListComponent, DecimalPipe, TranslatePipe, ValueFormatPipe],
  template: `
    <h2>{{ 'financial_transactions' | translate }}</h2>
    <choice-list
      [items]="items()"
      [stateOf]="stateOf"
      [attr.aria-label]="'financial_transactions' | translate"
      (chosen)="openDetails($event)"
    >
      <ng-template let-item>
        <span>{{ item.due_date || item.paid_at | valueFormat: 'date' }}</span>
        <span class="texts">
          <span>{{ item.contact }}</span>
          <span>{{ item.description }}</span>
        </span>
        <span class="amount">{{ item.value | number: '.2-2' : locale() }}</span>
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
    span {
      font-size: 14px;
      font-variant-numeric: tabular-nums;
    }
    .texts {
      display: grid;
      flex: 1;
      grid-template-columns: 2fr 3fr;
      gap: 0 12px;
      min-inline-size: 0;
    }
    .texts span {
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    .amount {
      min-inline-size: 76px;
      text-align: end;
    }
    @media (max-width: 719px) {
      .texts {
        grid-template-columns: minmax(0, 1fr);
        line-height: 18px;
      }
    }
  `,
})
export class PopoverFinancesItemsComponent {
  readonly items = input.required<readonly FinanceItem[]>();
  /** The language that writes the amounts. */
  readonly locale = input('pt-BR');

  /**
   * The popover returns no result to its opener: what follows a choice happens through this
   * service.
   */
  readonly #navigation = inject(Navigation);
  protected readonly stateOf = (item: FinanceItem): ChoiceState => ({ name: item.description });

  /**
   * An item with a transaction_id opens the transaction's page, even if it also has a
   * landlord_account_id. Without one, the landlord page opens with landlord_account_id.
   */
  protected async openDetails({ transaction_id, landlord_account_id }: FinanceItem): Promise<void> {
    // This has to be awaited before the push. If it resolves with a falsy value, nothing is opened
    // and the list stays as it is.
    if (!(await this.#navigation.makeRoom())) return;
    if (transaction_id)
      await this.#navigation.push('financial-transaction-page', { financialTransactionId: transaction_id });
    else await this.#navigation.push('financial-landlord-page', { landlordAccountId: landlord_account_id });
  }
}
