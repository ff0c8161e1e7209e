/*
 * Draws transactions as rows of a single card, each with its name, due date, contact and signed
 * amount. The parent passes a list even for a single candidate, and the component only displays
 * it: it has no events and keeps no state.
 */
import { DecimalPipe } from '@angular/common';
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TextsService } from '#core/language/texts.service';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { ListTextComponent } from '#widgets/lists/list-text.component';
import type { ConciliationTransactionItem } from '../conciliation';

/** The transactions linked to a line (`grouped`), or one candidate. */
@Component({
  selector: 'conciliation-transaction-item',
  imports: [DecimalPipe, ListTextComponent, LocalizedDatePipe, TranslatePipe],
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
        <span class="value" [class.negative]="item.value < 0">{{ item.value | number: '1.2-2' : locale() }}</span>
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
    .value {
      font-variant-numeric: tabular-nums;
      font-weight: 600;
      white-space: nowrap;
    }
    .negative {
      color: var(--danger);
    }
  `,
  host: { class: 'card', '[class.grouped]': 'grouped()' },
})
export class ConciliationTransactionItemComponent {
  /**
   * Rows are tracked by `transaction_id`, so a key should occur once in the list. The sign of
   * `value` counts: -50 gets the danger colour, while 0 and 50 keep the normal one.
   */
  readonly conciliationTransactionList = input.required<readonly ConciliationTransactionItem[]>();
  /**
   * Changes only the card's border and background, not the rows.
   */
  readonly grouped = input(false);
  /**
   * The template hands it to the number pipe, which would otherwise format with Angular's default
   * locale.
   */
  protected readonly locale = inject(TextsService).locale;
}
