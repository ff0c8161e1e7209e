import { computed, inject, Injectable, signal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { catchError, map, throwError } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import { type Day, isWithin } from '#core/dates/day';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { NoticeService } from '#core/notices/notice.service';
import { transactionTypes } from '#core/user/user-rules';
import { differ } from '#core/utils/differ';
import { BulkWork } from '#widgets/list-pane/bulk-work.service';
import { pagedList } from '#widgets/lists/paged-list';
import { runEach } from '#widgets/lists/run-each';
import type { TableSort } from '#widgets/table/table-columns';
import type { FinancialAccount } from '../financial-account';
import { FinancialRights } from '../financial-rights.service';
import { FinancialAccountsService } from '../financial-accounts.service';
import type {
  FinancialTransaction,
  FinancialTransactionFilter,
  FinancialTransactionList,
} from '../financial-transaction';
import { FinancialTransactionsService } from '../financial-transactions.service';
import { monthOf, type TransactionPeriod } from '../inputs/period';
import { refusalOf } from '../refusals';
import { TransactionActions } from '../transaction-actions.service';
import { accountField, dayOfTransaction, isSettled, ordersPayment } from '../transaction-status';
import { balancesByRow } from './day-balances';

/** Other accounts for some of the transactions. */
type Moves = ReadonlyMap<FinancialTransaction, Partial<FinancialTransaction>>;

/** The filters and rows of one cash book page, and the user's changes to the rows. */
@Injectable()
export class CashBook {
  readonly #service = inject(FinancialTransactionsService);
  readonly #accounts = inject(FinancialAccountsService);
  readonly #actions = inject(TransactionActions);
  readonly #bulk = inject(BulkWork);
  readonly #dialogs = inject(Dialogs);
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

  readonly rows = pagedList({
    question: this.#question,
    key: (row: FinancialTransaction) => row.transaction_id!,
    load: (page, question) =>
      this.#service.getList({ ...question, page }).pipe(
        map((list) => {
          if (!page) this.#answer.set({ question, list });
          return { rows: list.transactions, cursor: list.next_page, count: list.count };
        }),
      ),
  });
  /** Undefined while the sums belong to an earlier filter. */
  readonly sums = computed(() => (this.#answer()?.question === this.#question() ? this.#answer()!.list : undefined));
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
   * Marks transactions as paid today or as not paid. Skips those that can't change or needn't. Resolves with false when
   * the user cancels.
   */
  async setPaid(chosen: readonly FinancialTransaction[], paid: boolean): Promise<boolean> {
    const rows = chosen.filter((row) => row.paid !== paid && !isSettled(row) && !this.isPaying(row));
    const keys = rows.map((row) => row.transaction_id);
    this.#paying.update((paying) => new Set([...paying, ...keys]));
    try {
      const moves: Moves | undefined = paid ? await this.#leaveInactiveAccounts(rows) : new Map();
      if (!moves) return false;
      const moved = rows.map((row) => ({ ...row, ...moves.get(row) }));
      if (!(await (paid ? this.#confirmPayments(moved) : this.#confirmReversal(rows)))) return false;
      await this.#markPaid(rows, paid, moves);
      return true;
    } finally {
      this.#paying.update((paying) => new Set([...paying].filter((key) => !keys.includes(key))));
    }
  }

  /** Resolves with false when the user cancels. */
  async delete(rows: readonly FinancialTransaction[]): Promise<boolean> {
    if (rows.length === 1) {
      const deleted = await this.#actions.delete(rows[0]!);
      if (deleted) this.rows.restart();
      return deleted;
    }
    return this.#bulk.run({
      action: 'delete',
      items: rows,
      nameOf: ({ description, due_date }) => description || this.#dates.format(due_date),
      step: ({ transaction_id }) =>
        this.#service
          .delete(transaction_id!)
          .pipe(catchError((error: unknown) => throwError(() => refusalOf(error, 'transaction_error_delete')))),
      settled: () => this.rows.restart(),
    });
  }

  /**
   * Repeated transactions may name an account that was closed since. Nothing is paid from it today, so let the user
   * choose another one. Undefined if the user cancels.
   */
  async #leaveInactiveAccounts(rows: readonly FinancialTransaction[]): Promise<Moves | undefined> {
    const accounts = this.accounts() ?? [];
    const [active, inactive] = [true, false].map((state) => accounts.filter((account) => account.active === state));
    const closedOf = (row: FinancialTransaction): FinancialAccount | undefined =>
      inactive!.find(({ db_id }) => db_id === row[accountField(row)]?.db_id);
    const closed = rows.filter(closedOf);
    if (!closed.length || !active!.length) return new Map();
    const names = [...new Set(closed.map((row) => closedOf(row)!.name))].join(', ');
    const account = await this.#dialogs.choose(
      { title: 'transaction_account_inactive', message: 'transaction_account_inactive_text', params: { names } },
      active!.map((value) => ({ value, name: value.name })),
      active!.find(({ favorite }) => favorite),
    );
    if (!account) return undefined;
    const { db_id, name } = account;
    return new Map(closed.map((row) => [row, { [accountField(row)]: { db_id, name } }]));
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
    if (orders.length) return this.#actions.confirmPayment(orders);
    const question = {
      title: 'transaction_mark_paid',
      message: 'transactions_mark_paid_text',
      yes: 'confirm',
      no: 'cancel',
    };
    return rows.length < 2 || this.#dialogs.confirm({ ...question, params: { count: rows.length } });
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

  async #markPaid(rows: readonly FinancialTransaction[], paid: boolean, moves: Moves): Promise<void> {
    const changes = { paid, paid_at: paid ? this.#dates.today() : null };
    const outcomes = await runEach(rows, (row) =>
      this.#service
        .update({ transaction_id: row.transaction_id!, ...changes, ...moves.get(row) })
        .pipe(catchError((error: unknown) => throwError(() => refusalOf(error, 'transaction_error_update')))),
    );
    // Show the new state until the rows have been read again.
    for (const { item, error } of outcomes) if (!error) this.rows.replace(item.transaction_id!, { ...item, paid });
    const failure = outcomes.find(({ error }) => error)?.error;
    if (failure) this.#notices.error(failure, { duration: 5000 });
    else this.#tellWhoLeaves(rows.map((row) => dayOfTransaction({ ...row, ...changes })));
    this.rows.restart();
  }

  /** A paid transaction moves to the day of its payment. Tell the user if that lies outside the shown period. */
  #tellWhoLeaves(days: readonly Day[]): void {
    const { start_at, end_at } = this.period();
    const day = !this.allDates() && days.find((one) => !isWithin(one, start_at, end_at));
    if (day) this.#notices.show('transaction_moved', { duration: 5000, params: { day: this.#dates.format(day) } });
  }
}
