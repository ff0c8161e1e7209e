/*
 * Runs the cash book screen: it turns the user's choices into filters, and opens the forms, menus
 * and dialogs for the transactions. The filters and rows live in the CashBook that the component
 * provides, so each page instance has its own. This class writes to the book's signals, from which
 * the book computes the question for its rows. After a change made in a dialog, the rows are
 * restarted, not patched here. Inputs can preset the account, the month and one transaction to
 * open, and effects in the constructor pass them on.
 */
import { Component, computed, effect, inject, input, signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { type Day, readDay } from '#core/dates/day';
import { ScreenType, screenType } from '#core/environment/screen-type';
import { TranslateUtils } from '#core/language/translate-utils';
import { sumMoney } from '#core/money/money';
import { LARGE } from '#core/navigation/modal-sizes';
import type { RecordKey } from '#core/navigation/names';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import type { TransactionType } from '#core/user/user-rules';
import { hasRoom } from '#widgets/details/has-room';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { AddButtonComponent } from '#widgets/list-pane/add-button.component';
import { ResultStripComponent } from '#widgets/list-pane/result-strip.component';
import { fetchAhead } from '#widgets/lists/fetch-ahead';
import type { Selection } from '#widgets/lists/list-selection';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import { SearchBoxComponent } from '#widgets/search/search-box.component';
import { settledText } from '#widgets/search/settled-text';
import { DataTableComponent } from '#widgets/table/data-table.component';
import { TableCellDirective } from '#widgets/table/table-templates';
import { BankFetch } from '../conciliation/bank-fetch.service';
import { type FinancialAccount, fillFinancialAccount } from '../financial-account';
import { TransactionFormTypeEnum } from '../financial-enums';
import { FinancialRights } from '../financial-rights.service';
import { agreementRights } from '#core/user/agreement-rights';
import type { FinancialTransaction } from '../financial-transaction';
import { FinancialTransactionsService } from '../financial-transactions.service';
import { MoneyAmountComponent } from '../inputs/money-amount.component';
import { monthOf, type TransactionPeriod } from '../inputs/period';
import { TransactionItemMobileComponent } from '../inputs/transaction/transaction-item-mobile.component';
import { TransactionPeriodComponent } from '../inputs/transaction/transaction-period.component';
import { TransactionStatusBubbleComponent } from '../inputs/transaction/transaction-status-bubble.component';
import { TransactionTextComponent } from '../inputs/transaction/transaction-text.component';
import { TransactionActions } from '../transaction-actions.service';
import { accountField, dayOfTransaction, isSettled } from '../transaction-status';
import { cashBookColumns, WITH_CATEGORY, WITH_PREDICTION } from './cash-book-columns';
import { CashBookSumsComponent } from './cash-book-sums.component';
import { CashBook } from './cash-book.service';

/** The cash book: the transactions of a period in one or all accounts, with their balances. */
@Component({
  selector: 'financial-transaction-page',
  imports: [
    AddButtonComponent,
    CashBookSumsComponent,
    DataTableComponent,
    ItemEmptyMessageComponent,
    ListRowDirective,
    MoneyAmountComponent,
    PageHeaderComponent,
    ResultStripComponent,
    SearchBoxComponent,
    TableCellDirective,
    TransactionItemMobileComponent,
    TransactionPeriodComponent,
    TransactionStatusBubbleComponent,
    TransactionTextComponent,
    TranslatePipe,
  ],
  templateUrl: './financial-transaction.page.html',
  styleUrls: ['../inputs/book-page.css', './financial-transaction.page.css'],
  providers: [CashBook],
})
export class FinancialTransactionPage {
  readonly account = input<FinancialAccount>();
  readonly financialTransactionId = input<RecordKey>();
  readonly financialTransactionPaidAt = input<Day>();

  readonly #service = inject(FinancialTransactionsService);
  readonly #actions = inject(TransactionActions);
  readonly #rights = inject(FinancialRights);
  readonly #ofLandlords = agreementRights();
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  readonly #screen = inject(Screen);
  protected readonly book = inject(CashBook);
  protected readonly bankFetch = inject(BankFetch);

  protected readonly isSettled = isSettled;
  protected readonly onPhone = computed(() => screenType() === ScreenType.phone);
  protected readonly onDesktop = computed(() => screenType() === ScreenType.desktop);
  protected readonly mayWrite = computed(() => this.#rights.mayWrite());
  /** On tablets, fingers that open a row would hit its status. There, payments are in the menu of actions. */
  protected readonly paysInRow = computed(() => this.onDesktop() && !matchMedia('(pointer: coarse)').matches);
  protected readonly seesBalances = computed(() => this.#rights.seesBalances());
  protected readonly kinds = computed(() => this.#actions.kinds());
  protected readonly searching = signal(false);
  /**
   * The text as it stands in the search box. The book gets it only through the effect in the
   * constructor, so clear a search here and not in the book.
   */
  protected readonly typed = signal('');
  protected readonly hasPrediction = hasRoom(WITH_PREDICTION);
  readonly #hasCategory = hasRoom(WITH_CATEGORY);
  protected readonly columns = computed(() =>
    cashBookColumns({
      category: this.#hasCategory(),
      prediction: this.hasPrediction(),
      balances: this.book.showsBalances(),
    }),
  );
  /**
   * Holds keys, not rows, so a selection outlives a new reading of the list.
   */
  protected readonly selected = signal<Selection>(undefined);
  /**
   * A selected key counts only while its row is among those loaded.
   */
  protected readonly chosen = computed(() =>
    this.book.rows.rows().filter((row) => this.selected()?.has(row.transaction_id!)),
  );
  /** A transfer between two accounts of the agency doesn't change their total. */
  protected readonly chosenSum = computed(() => {
    // Take an income of 300 and a transfer of -100 without a contact. For all accounts the sum is
    // 300, while with one account chosen the transfer counts too and the sum is 200. A transfer
    // with a contact counts in both cases.
    const counted = this.chosen().filter(
      (row) => this.book.account() || row.transaction_type !== 'transference' || row.contact,
    );
    return sumMoney(counted.map((row) => row.total_value));
  });

  constructor() {
    fetchAhead((registry) => [registry.code('TransactionFormComponent')]);
    const search = settledText(this.typed);
    effect(() => {
      const text = search();
      // The book's search is read and written here. If it were tracked, the effect would depend on
      // a signal that it sets itself.
      untracked(() => {
        // Only the start and the end of a search change allDates. Typing "rent" into an empty
        // search covers all dates. If the user then picks a period and goes on to "rent may", the
        // period stays. Clearing the text returns to the period.
        if (!text || !this.book.search()) this.book.allDates.set(!!text);
        this.book.search.set(text);
      });
    });
    // Runs again only when the input changes, so an account picked later by the user stays.
    effect(() => this.book.account.set(this.account()));
    // Handles a link to a transaction. The day can show the right month before the transaction has
    // arrived, and #showAsked then sets the month from the transaction itself.
    effect((onCleanup) => {
      const [id, day] = [this.financialTransactionId(), readDay(this.financialTransactionPaidAt())];
      if (day) this.book.period.set(monthOf(day));
      if (!id) return;
      // Keeps signals that the request may read from becoming triggers that would open the form
      // again.
      const reading = untracked(() =>
        this.#service.get(String(id)).subscribe({
          next: (transaction) => void this.#showAsked(transaction),
          error: () => this.#notices.error('transaction_error_get'),
        }),
      );
      // Drops the pending reading when another transaction is asked for or the page is destroyed,
      // so that a late answer can't open a form.
      onCleanup(() => reading.unsubscribe());
    });
    this.#screen.shownAgain.pipe(takeUntilDestroyed()).subscribe(() => this.book.rows.restart());
  }

  /**
   * Also limits a running search to the chosen period.
   */
  protected setPeriod(period: TransactionPeriod): void {
    this.book.period.set(period);
    this.book.allDates.set(false);
  }

  /**
   * Emptying the typed text lets the effect in the constructor clear the book's search and its
   * allDates.
   */
  protected endSearch(): void {
    this.typed.set('');
    this.searching.set(false);
  }

  protected async chooseAccount(event: Event): Promise<void> {
    // This entry is recognised by identity below, so the popover has to hand back the same object
    // and not a copy.
    const all = fillFinancialAccount({ name: this.#texts.getTranslation('all_accounts'), account_type: 'others' });
    // Active accounts come first. The sort is stable, so the order within each group remains.
    const account = await this.#pickAccount(event, (accounts) => [
      all,
      ...accounts.toSorted((a, b) => +b.active - +a.active),
    ]);
    // Closing the popover without a choice changes nothing, while the entry for all accounts
    // clears the filter.
    if (account) this.book.account.set(account === all ? undefined : account);
  }

  protected async openFilter(): Promise<void> {
    const params = { filter: this.book.filter(), kinds: this.book.kinds() };
    const filter = await this.#navigation.openModal('TransactionFilterComponent', params, {
      style: this.onPhone() ? 'modal-tablet-full-screen' : 'lateral-menu-right',
    });
    // An empty filter object is truthy, so it does replace the old filter. Only a dialog closed
    // without a result keeps it.
    if (filter) this.book.filter.set(filter);
  }

  protected async openConciliation(event: Event): Promise<void> {
    // The account already chosen is taken as it is. Otherwise the user picks one, from the active
    // accounts only.
    const account =
      this.book.account() ?? (await this.#pickAccount(event, (all) => all.filter(({ active }) => active)));
    if (!account) return;
    const { end_at } = this.book.period();
    // The earlier of the period's end and today. For a month ending on the 31st, opened on the
    // 15th, that is the 15th; for a past month it is its last day.
    const params = { account, date: end_at < this.book.today() ? end_at : this.book.today() };
    const result = await this.#navigation.openModal('ConciliationPage', params, LARGE);
    if (result?.accountId) this.book.rows.restart();
  }

  protected add(transaction_type: TransactionType): Promise<void> {
    const { db_id, name = '', active } = this.book.account() ?? {};
    // With all accounts shown, or with an inactive one, the form starts without an account.
    // Otherwise the type decides which field gets it.
    const account = active && { [accountField({ transaction_type })]: { db_id, name } };
    return this.open({ transaction_type, ...account }, TransactionFormTypeEnum.New);
  }

  protected async open(
    transaction: Partial<FinancialTransaction>,
    formType: TransactionFormTypeEnum = TransactionFormTypeEnum.Edit,
  ): Promise<void> {
    // The result is empty when nothing was saved, and then the rows aren't read again.
    const saved = await this.#actions.openForm(transaction, formType);
    if (saved) this.book.rows.restart();
    if (saved?.day) this.book.tellWhoLeaves([saved.day]);
  }

  /**
   * Names the change that is possible, not the present state. An unpaid -50 gives "paid", while 50
   * and also 0 give "received".
   */
  protected payAction({ paid, total_value }: FinancialTransaction): string {
    if (paid) return 'transaction_mark_open';
    return total_value < 0 ? 'transaction_mark_paid' : 'transaction_mark_received';
  }

  /**
   * Needs at least one row, as the first is read unchecked. Builds the menu for one row or a whole
   * selection, runs the chosen action and then adjusts the selection.
   */
  protected async showActions(rows: readonly FinancialTransaction[], event: Event): Promise<void> {
    const [first, mayWrite] = [rows[0]!, this.mayWrite()];
    const single = rows.length === 1;
    // The state to set, not the present one. If two of three rows are paid, this is true, and
    // setPaid changes just the third. Only when all are paid does the action undo the payment.
    const paid = rows.some((row) => !row.paid);
    // One unsettled row is enough to offer the payment, because setPaid skips the settled ones.
    const open = !rows.every(isSettled);
    const landlordAccountId = rows.find((row) => row.landlord_account_id)?.landlord_account_id;
    const items = [
      {
        name: mayWrite ? 'edit' : 'view',
        icon: mayWrite ? 'edit' : 'visibility',
        offered: single,
        run: () => this.open(first),
      },
      {
        name: this.payAction(rows.find((row) => !row.paid) ?? first),
        icon: paid ? 'task_alt' : 'undo',
        offered: mayWrite && open,
        run: () => this.book.setPaid(rows, paid),
      },
      {
        name: 'duplicate',
        icon: 'content_copy',
        offered: mayWrite && single,
        run: () => this.open(first, TransactionFormTypeEnum.Duplicate),
      },
      {
        name: 'view_landlord_account',
        icon: 'real_estate_agent',
        offered: !!landlordAccountId && this.#ofLandlords.read(),
        run: () => this.#navigation.push('financial-landlord-page', { landlordAccountId: landlordAccountId! }),
      },
      { name: 'delete', icon: 'delete', offered: this.#rights.mayDelete() && open, run: () => this.book.delete(rows) },
    ].flatMap((item) => (item.offered ? [{ ...item, enabled: true }] : []));
    if (!items.length) return this.#notices.show('cash_book_no_actions');
    const item = await this.#navigation.openPopover(PopoverMenuComponent, { items }, { event });
    if (!item) return;
    // Keep the selection if the user cancels, and what was refused.
    const left = await item.run();
    // False means cancelled, so the selection stays. A list holds the refused rows, which remain
    // selected for another try. An empty list, or undefined as from open(), clears the selection.
    if (left === false) return;
    this.selected.set(left?.length ? new Set(left.map((row) => row.transaction_id!)) : undefined);
  }

  /** Opens a transaction from a link or a notification, and shows its month behind it. */
  async #showAsked(transaction: FinancialTransaction): Promise<void> {
    this.book.period.set(monthOf(dayOfTransaction(transaction)));
    await this.open(transaction);
    // Waits until the form has closed. With the parameters cleared, asking for the same
    // transaction later counts as a change and opens it again.
    this.#screen.setParams({ financialTransactionId: undefined, financialTransactionPaidAt: undefined });
  }

  /**
   * Resolves with undefined both when the user picks nothing and when the accounts aren't known
   * yet, so callers must treat the two alike.
   */
  async #pickAccount(
    event: Event,
    offered: (accounts: readonly FinancialAccount[]) => FinancialAccount[],
  ): Promise<FinancialAccount | undefined> {
    const known = this.book.accounts();
    if (known)
      return this.#navigation.openPopover('TransactionAccountsComponent', { accounts: offered(known) }, { event });
    // reload() returns false while a reading is still running, so the error shows only if the last
    // one ended without accounts. The user has to try again after the reload.
    if (this.book.choices.reload()) this.#notices.error('financial_accounts_not_read');
    return undefined;
  }
}
