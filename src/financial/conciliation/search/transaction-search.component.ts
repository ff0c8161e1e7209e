/*
 * Lets the user gather transactions whose sum matches one statement line. The period, the search
 * text and the line's direction and account make up the question for the paged list, and
 * `#fitting` narrows each page. The choice lives in `chosen`, from which the sum and the uncovered
 * rest are derived. Transactions booked from here go through `take`, which adds them to the
 * choice. Closing the screen with `chosen` hands it to the opener, and the linking itself is not
 * done here.
 */
import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, map } from 'rxjs';
import type { Day } from '#core/dates/day';
import { sumMoney, toCents } from '#core/money/money';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { ListTextComponent } from '#widgets/lists/list-text.component';
import { LongListComponent } from '#widgets/lists/long-list.component';
import { pagedList } from '#widgets/lists/paged-list';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import { SearchBoxComponent } from '#widgets/search/search-box.component';
import { settledText } from '#widgets/search/settled-text';
import type { ConciliationTransactionItem } from '../../conciliation';
import type { FinancialAccount } from '../../financial-account';
import type { FinancialTransaction, FinancialTransactionFilter } from '../../financial-transaction';
import { FinancialTransactionsService } from '../../financial-transactions.service';
import { AccountAvatarComponent } from '../../inputs/account-avatar.component';
import { MoneyAmountComponent } from '../../inputs/money-amount.component';
import { monthOf } from '../../inputs/period';
import { TransactionItemMobileComponent } from '../../inputs/transaction/transaction-item-mobile.component';
import { TransactionPeriodComponent } from '../../inputs/transaction/transaction-period.component';
import { TransactionActions } from '../../transaction-actions.service';
import { PayableInvoicesComponent } from './payable-invoices.component';
import { toConciliationItem } from '../statement-rules';

/** Searches unlinked transactions for a statement line, or creates one from the line. */
@Component({
  selector: 'conciliation-transaction-search',
  imports: [
    AccountAvatarComponent,
    ItemEmptyMessageComponent,
    ListRowDirective,
    ListTextComponent,
    LocalizedDatePipe,
    LongListComponent,
    MoneyAmountComponent,
    PageHeaderComponent,
    PayableInvoicesComponent,
    SearchBoxComponent,
    TransactionItemMobileComponent,
    TransactionPeriodComponent,
    TranslatePipe,
    ValueFormatPipe,
  ],
  templateUrl: './transaction-search.component.html',
  styleUrls: ['../../pickers/picker.css', './transaction-search.component.css'],
})
export class ConciliationTransactionSearchComponent {
  readonly conciliationAccount = input.required<FinancialAccount>();
  readonly conciliationValue = input.required<number>();
  readonly conciliationDescription = input.required<string>();
  readonly conciliationPaidAt = input.required<Day>();
  readonly selectedTransactions = input<readonly ConciliationTransactionItem[]>();
  readonly screen = inject<Screen<ConciliationTransactionItem[]>>(Screen);

  readonly #service = inject(FinancialTransactionsService);
  readonly #actions = inject(TransactionActions);
  readonly #navigation = inject(Navigation);
  /**
   * An amount of 0 counts as outgoing.
   */
  protected readonly incoming = computed(() => this.conciliationValue() > 0);
  /** The transaction field that must hold the line's account. */
  readonly #side = computed(() => (this.incoming() ? 'account_credit' : 'account_debit'));

  /**
   * Starts with the month of the line's payment. The user can change it until the line's day
   * changes.
   */
  protected readonly period = linkedSignal(() => monthOf(this.conciliationPaidAt()));
  protected readonly typed = signal('');
  protected readonly search = settledText(this.typed);
  protected readonly rows = pagedList({
    question: (): FinancialTransactionFilter => ({
      ...this.period(),
      filter_type: 'conciliation',
      conciliation_type: this.incoming() ? 'income' : 'expense',
      conciliation_account_id: this.conciliationAccount().db_id,
      order_by: 'due_date',
      order: 'asc',
      search_text: this.search(),
    }),
    key: (row: FinancialTransaction) => row.transaction_id!,
    // The cursor comes from the reply and not from the number of rows, because `#fitting` may
    // leave a page short or even empty while more pages follow.
    load: (page, question) =>
      this.#service
        .getList({ ...question, page })
        .pipe(map(({ transactions, next_page }) => ({ rows: this.#fitting(transactions), cursor: next_page }))),
  });
  /**
   * A copy that starts with the transactions already linked, so choosing here leaves the opener's
   * list untouched.
   */
  protected readonly chosen = linkedSignal(() => [...(this.selectedTransactions() ?? [])]);
  /**
   * The values are signed from the account's side, like the line's amount, so outgoing ones lower
   * the sum.
   */
  protected readonly sum = computed(() => sumMoney(this.chosen().map(({ value }) => value)));
  /** What the chosen transactions don't cover yet. */
  protected readonly missing = computed(() => toCents(this.conciliationValue() - this.sum()));
  /**
   * Drops the sign, so it doesn't tell too little from too much. For a line of -80 with -50
   * chosen, -30 is missing and this is 30. For 100 with 60 and 50 chosen, -10 is missing and this
   * is 10.
   */
  protected readonly difference = computed(() => Math.abs(this.missing()));
  /**
   * Leaves out the kind that runs against the line. Kinds other than income and expense, such as
   * transfers, remain.
   */
  protected readonly kinds = computed(() =>
    this.#actions.kinds().filter(({ name }) => name !== (this.incoming() ? 'expense' : 'income')),
  );

  protected isChosen({ transaction_id }: FinancialTransaction): boolean {
    return this.chosen().some((item) => item.transaction_id === transaction_id);
  }

  /**
   * Removes the row if it is chosen, otherwise adds it at the end. The account is passed along
   * because the sign of a transfer depends on which of its sides is viewed.
   */
  protected toggle(row: FinancialTransaction): void {
    const others = this.chosen().filter((item) => item.transaction_id !== row.transaction_id);
    const item = toConciliationItem(row, this.conciliationAccount().db_id);
    this.chosen.set(this.isChosen(row) ? others : [...others, item]);
  }

  protected save(): void {
    this.screen.close(this.chosen());
  }

  /** Creates a transaction for the amount that the chosen ones don't cover. */
  protected async create(event: Event): Promise<void> {
    const items = this.kinds().map((kind) => ({ ...kind, enabled: true }));
    const kind = await this.#navigation.openPopover(PopoverMenuComponent, { items }, { event });
    if (!kind) return;
    const { db_id, name, has_integration } = this.conciliationAccount();
    // The form gets an amount without a sign. The kind and the side that holds the line's account
    // express the direction.
    const saved = await this.#actions.openForm({
      transaction_type: kind.name,
      value: this.difference(),
      description: this.conciliationDescription(),
      paid_at: this.conciliationPaidAt(),
      // As paid, a linked bank would send the money again. Linking marks it as paid.
      paid: !has_integration,
      [this.#side()]: { db_id, name },
    });
    if (saved) await this.take(saved.transaction_id);
  }

  /** Chooses a transaction that was booked here. Closes if that completes the sum. */
  protected async take(id: string): Promise<void> {
    // Loads the list anew, as it was read before the transaction was booked.
    this.rows.restart();
    // If the lookup fails, the transaction stays booked but isn't chosen.
    const created = await firstValueFrom(this.#service.get(id)).catch(() => undefined);
    // Without the second check, `toggle` would remove a transaction that is already chosen.
    if (!created || this.isChosen(created)) return;
    this.toggle(created);
    // Reads the difference after the choice has changed. For a line of 100 with 60 chosen, a new
    // 40 closes the screen, while a new 30 leaves 10 and keeps it open.
    if (!this.difference()) this.screen.close(this.chosen());
  }

  /** Keeps only transfers that move money in the line's direction. */
  #fitting(rows: readonly FinancialTransaction[]): FinancialTransaction[] {
    const account = this.conciliationAccount().db_id;
    // The server's list can hold transfers in either direction. For money coming into B, a
    // transfer from A to B stays and one from B to A goes. Incomes and expenses pass unchecked.
    // `total_value` is replaced so that the list shows the same signed amount that choosing the
    // row adds to the sum.
    return rows
      .filter((row) => row.transaction_type !== 'transference' || row[this.#side()]?.db_id === account)
      .map((row) => ({ ...row, total_value: toConciliationItem(row, account).value }));
  }
}
