import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { ListTextComponent } from '#widgets/lists/list-text.component';
import type { ConciliationTransactionItem } from '../conciliation';
import { MoneyAmountComponent } from '../inputs/money-amount.component';

/** The transactions linked to a line (`grouped`), or one candidate. */
@Component({
  selector: 'conciliation-transaction-item',
  imports: [ListTextComponent, LocalizedDatePipe, MoneyAmountComponent, TranslatePipe],
  template: `
    @for (item of conciliationTransactionList(); track item.transaction_id) {
      <div>
        <!-- Only transfers may have no description. -->
        @let name = item.description || ('transference' | translate);
        <list-text
          [title]="name"
          [main]="name"
          [more]="(item.due_date | localizedDate: 'dd/MM/y') + (item.contact_name && ' · ' + item.contact_name)"
        />
        <money-amount [value]="item.value" />
      </div>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    :host(.grouped) {
      border-color: transparent;
      background: var(--good-ground);
    }
    div {
      display: flex;
      align-items: center;
      gap: 10px;
      min-block-size: 50px;
      padding: 4px 12px;
    }
    div + div {
      border-block-start: 1px solid var(--card);
    }
    money-amount {
      font-weight: 600;
    }
  `,
  host: { class: 'card', '[class.grouped]': 'grouped()' },
})
export class ConciliationTransactionItemComponent {
  readonly conciliationTransactionList = input.required<readonly ConciliationTransactionItem[]>();
  readonly grouped = input(false);
}
