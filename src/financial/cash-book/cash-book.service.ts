import { computed, inject, Injectable, signal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { catchError, map, throwError } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import { type Day, isWithin } from '#core/dates/day';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { transactionTypes } from '#core/user/user-rules';
import { differ } from '#core/utils/differ';
import { BulkFailuresComponent } from '#widgets/list-pane/bulk-failures.component';
import { BulkWork } from '#widgets/list-pane/bulk-work.service';
import { pagedList } from '#widgets/lists/paged-list';
import { runEach } from '#widgets/lists/run-each';
import type { TableSort } from '#widgets/table/table-columns';
import type { AccountChoice, FinancialAccount } from '../financial-account';
import { FinancialRights } from '../financial-rights.service';
import { FinancialAccountsService } from '../financial-accounts.service';
import type {
  FinancialTransaction,
  FinancialTransactionFilter,
  FinancialTransactionList,
} from '../financial-transaction';
import { FinancialTransactionsService } from '../financial-transactions.service';
import { monthOf, type TransactionPeriod } from '../inputs/period';
import { refusalTexts } from '../refusals';
import { TransactionActions } from '../transaction-actions.service';
import { accountField, dayOfTransaction, isSettled, ordersPayment } from '../transaction-status';
import { balancesByRow } from './day-balances';

/** The filters and rows of one cash book page, and the user's changes to the rows. */
@Injectable()
export class CashBook {
  readonly #refusalOf = refusalTexts();
  readonly #service = inject(FinancialTransactionsService);
  readonly #accounts = inject(FinancialAccountsService);
  readonly #actions = inject(TransactionActions);
  readonly #bulk = inject(BulkWork);
  readonly #dialogs = inject(Dialogs);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #dates = inject(Dates);
  readonly #rights = inject(FinancialRights);

  readonly account = signal<FinancialAccount | undefined>(undefined);
  readonly period = signal<TransactionPeriod>(monthOf(this.#dates.today()));
  readonly search = signal('');
  /** A search covers all dates until the user chooses a period. */
  readonly allDates = signal(false);
  readonly filter = signal<FinancialTransactionFilter>({});
  readonly sort = signal<Partial<TableSort> | undefined>({ order_by: 'date', sort_by: 'desc' });
  readonly choices = rxResource({ stream: () => this.#accounts.getAccounts() });
  readonly accounts = computed(() => (this.choices.hasValue() ? this.choices.value().accounts : undefined));

  readonly #question = computed(
    (): FinancialTransactionFilter => ({
      ...this.filter(),
      ...(!this.allDates() && this.period()),
      account_id: this.account()?.db_id,
      search_text: this.search(),
      order: this.sort()?.sort_by,
    }),
    { equal: (one, other) => !differ(one, other) },
  );
  readonly #answer = signal<{ question: FinancialTransactionFilter; list: FinancialTransactionList } | undefined>(
    undefined,
  );
  /** The day on which the rows were read, as the page may stay open for weeks. */
  readonly today = computed(() => {
    this.#answer();
    return this.#dates.today();
  });
  readonly #paying = signal<ReadonlySet<string | undefined>>(new Set());

  readonly #refused = computed(() => this.#rights.lacks());
  readonly rows = pagedList({
    // Without the right, the list starts anew, and is refused.
    question: () => [this.#question(), this.#refused()] as const,
    key: (row: FinancialTransaction) => row.transaction_id!,
    load: (page, [question]) =>
      this.#service.getList({ ...question, page }).pipe(
        map((list) => {
          if (!page) this.#answer.set({ question, list });
          return { rows: list.transactions, cursor: list.next_page, count: list.count };
        }),
      ),
  });
  /** Undefined while the sums belong to an earlier filter. */
  readonly sums = computed(() =>
    this.#answer()?.question === this.#question() && !this.#refused() ? this.#answer()!.list : undefined,
  );
  readonly filtered = computed(() => Object.keys(this.filter()).length > 0);
  /** The transaction types that the user may see. */
  readonly kinds = computed(() => this.#answer()?.list.transaction_type_rule ?? this.#rights.readableKinds());
  /** Filtered transactions don't add up to the daily balances, so hide these. */
  readonly showsBalances = computed(
    () => !this.filtered() && !this.search() && this.kinds().length === transactionTypes.length,
  );
  readonly balances = computed(() =>
    balancesByRow(this.rows.rows(), this.sums()?.balances ?? [], {
      descending: this.sort()?.sort_by === 'desc',
      ended: this.rows.ended(),
    }),
  );

  isPaying({ transaction_id }: FinancialTransaction): boolean {
    return this.#paying().has(transaction_id);
  }

  /**
   * Marks transactions as paid today or as not paid. Skips those that can't change or needn't. Resolves with those that
   * were refused, or with false when the user cancels.
   */
  async setPaid(chosen: readonly FinancialTransaction[], paid: boolean): Promise<FinancialTransaction[] | false> {
    const rows = chosen.filter((row) => row.paid !== paid && !isSettled(row) && !this.isPaying(row));
    const keys = rows.map((row) => row.transaction_id);
    this.#paying.update((paying) => new Set([...paying, ...keys]));
    try {
      if (!(await (paid ? this.#confirmPayments(rows) : this.#confirmReversal(rows)))) return false;
      return await this.#markPaid(rows, paid);
    } finally {
      this.#paying.update((paying) => new Set([...paying].filter((key) => !keys.includes(key))));
    }
  }

  /** Resolves with the transactions that were refused, or with false when the user cancels. */
  async delete(rows: readonly FinancialTransaction[]): Promise<FinancialTransaction[] | false> {
    if (rows.length === 1) {
      const deleted = await this.#actions.delete(rows[0]!);
      if (deleted) this.rows.restart();
      return deleted && [];
    }
    let refused: FinancialTransaction[] = [];
    const ran = await this.#bulk.run({
      action: 'delete',
      items: rows,
      nameOf: ({ description, due_date }) => description || this.#dates.format(due_date),
      step: ({ transaction_id }) =>
        this.#service
          .delete(transaction_id!)
          .pipe(catchError((error: unknown) => throwError(() => this.#refusalOf(error, 'transaction_error_delete')))),
      settled: (_, failed) => {
        refused = failed;
        this.rows.restart();
      },
    });
    return ran && refused;
  }

  async #confirmPayments(rows: readonly FinancialTransaction[]): Promise<boolean> {
    const accounts = this.accounts();
    if (!accounts) {
      // Without the accounts we don't know whether a linked bank would send the money.
      this.choices.reload();
      this.#notices.error('financial_accounts_not_read');
      return false;
    }
    const orders = rows.filter((row) => ordersPayment(row, accounts));
    return !orders.length || this.#actions.confirmPayment(orders);
  }

  /** Asks first, because a reversal loses the day of payment. */
  async #confirmReversal(rows: readonly FinancialTransaction[]): Promise<boolean> {
    const [first] = rows;
    if (!first) return false;
    const [description, day] = [this.#actions.titleOf(first), this.#dates.format(dayOfTransaction(first))];
    const params = { count: rows.length, description, day };
    const message = rows.length > 1 ? 'transactions_mark_open_text' : 'transaction_mark_open_text';
    return this.#dialogs.confirm({ title: 'transaction_mark_open', message, params, yes: 'confirm', no: 'cancel' });
  }

  /** Resolves with the transactions that were refused, after naming them. */
  async #markPaid(rows: readonly FinancialTransaction[], paid: boolean): Promise<FinancialTransaction[]> {
    const changes = { paid, paid_at: paid ? this.#dates.today() : null };
    const outcomes = await runEach(rows, (row) =>
      paid && this.#isClosed(row[accountField(row)])
        ? throwError(() => 'transaction_account_inactive')
        : this.#service
            .update({ transaction_id: row.transaction_id!, ...changes })
            .pipe(catchError((error: unknown) => throwError(() => this.#refusalOf(error, 'transaction_error_update')))),
    );
    // Show the new state until the rows have been read again.
    for (const { item, error } of outcomes) if (!error) this.rows.replace(item.transaction_id!, { ...item, paid });
    this.rows.restart();
    const failed = outcomes.flatMap(({ item, error }) => (error ? { name: this.#actions.titleOf(item), error } : []));
    if (!failed.length) this.tellWhoLeaves(rows.map((row) => dayOfTransaction({ ...row, ...changes })));
    else if (rows.length === 1) this.#notices.error(failed[0]!.error, { duration: 5000 });
    else await this.#navigation.openModal(BulkFailuresComponent, { title: 'transactions_not_changed', failed });
    return outcomes.flatMap(({ item, error }) => (error ? item : []));
  }

  /** Repeated transactions may name an account that was closed since. Nothing is paid from it today. */
  #isClosed(account: AccountChoice | null): boolean {
    return !!this.accounts()?.some(({ db_id, active }) => !active && db_id === account?.db_id);
  }

  /** Tells the user if a transaction was saved with a day outside the shown period. */
  tellWhoLeaves(days: readonly Day[]): void {
    const { start_at, end_at } = this.period();
    const day = !this.allDates() && days.find((one) => !isWithin(one, start_at, end_at));
    if (day) this.#notices.show('transaction_moved', { duration: 5000, params: { day: this.#dates.format(day) } });
  }
}
