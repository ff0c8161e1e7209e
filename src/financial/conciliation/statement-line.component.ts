/*
 * Shows a statement line beside the transactions linked or proposed for it, and opens the search
 * for others. The line and the rights come from the parent, while the month's data and the links
 * come from services shared with the page. A choice made in the search is handed to
 * StatementLinks, so this component never alters the line itself.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { LARGE } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import type { ConciliationTransaction } from '../conciliation';
import type { FinancialAccount } from '../financial-account';
import { BalanceComparisonComponent } from './balance-comparison.component';
import { ConciliationButtonSearchComponent } from './search/conciliation-button-search.component';
import { ConciliationItemComponent } from './conciliation-item.component';
import { ConciliationTransactionItemComponent } from './conciliation-transaction-item.component';
import { StatementLinks } from './statement-links.service';
import { StatementMonth } from './statement-month.service';

/** A statement line and its transactions. The last line of a day also shows the day's balances. */
@Component({
  selector: 'statement-line',
  imports: [
    BalanceComparisonComponent,
    ConciliationButtonSearchComponent,
    ConciliationItemComponent,
    ConciliationTransactionItemComponent,
    LocalizedDatePipe,
    TranslatePipe,
    ValueFormatPipe,
  ],
  templateUrl: './statement-line.component.html',
  styleUrls: ['./statement-columns.css', './statement-line.component.css'],
})
export class StatementLineComponent {
  readonly line = input.required<ConciliationTransaction>();
  readonly account = input.required<FinancialAccount>();
  readonly mayWrite = input.required<boolean>();
  readonly mayDelete = input.required<boolean>();

  readonly #navigation = inject(Navigation);
  /**
   * Both instances come from the page's providers, so all its lines work on the same month and the
   * same links.
   */
  protected readonly month = inject(StatementMonth);
  protected readonly links = inject(StatementLinks);
  /**
   * Undefined for all but a day's last line, so the balances appear once per day.
   */
  protected readonly day = computed(() => (this.line().last_item ? this.month.day(this.line().paid_at) : undefined));

  protected async searchTransactionsToConciliate(): Promise<void> {
    // Kept from before the screen opens, so the choice goes to the line it was made for even if
    // the input changes meanwhile.
    const line = this.line();
    const chosen = await this.#navigation.openModal(
      'ConciliationTransactionSearchComponent',
      {
        conciliationAccount: this.account(),
        conciliationValue: line.value,
        conciliationDescription: line.description,
        conciliationPaidAt: line.paid_at,
        selectedTransactions: line.transactions,
      },
      LARGE,
    );
    // Dismissing the screen and saving an empty choice both leave the links as they are.
    if (chosen?.length) this.links.addConciliation(line, chosen);
  }
}
