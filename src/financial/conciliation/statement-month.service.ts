/*
 * Loads one statement month page by page and keeps its day balances beside the rows. Setting
 * `shown` gives the paged list its question; `load` then polls for the first page while the server
 * is still reading from the bank, and fetches each later page with a single request. The first
 * page sets #reply, and later pages and balance refreshes merge into it only while it belongs to
 * the same `Shown` object. Code that saves lines shares `refreshKey` and the counter of running
 * saves, and calls `getNewDayValues` or `reload` afterwards.
 */
import { computed, inject, Injectable, signal } from '@angular/core';
import {
  catchError,
  EMPTY,
  expand,
  filter,
  finalize,
  map,
  type Observable,
  Subject,
  switchMap,
  tap,
  timer,
} from 'rxjs';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { type Day, partsOf } from '#core/dates/day';
import { sumMoney } from '#core/money/money';
import { NoticeService } from '#core/notices/notice.service';
import { pagedList, type RowsPage } from '#widgets/lists/paged-list';
import type { ConciliationList, ConciliationQuery, ConciliationTransaction } from '../conciliation';
import { ConciliationService } from '../conciliation.service';
import type { FinancialAccount } from '../financial-account';
import { BankFetch, POLL } from './bank-fetch.service';
import { previousBankBalance } from './statement-rules';

/** Debounce: several links in a row cause one request for the balances. */
const SETTLE = 150;

interface Shown {
  account: FinancialAccount;
  /** Any day of the month. */
  month: Day;
}

/** One month of a bank statement: its lines, page by page, and the balances according to bank and agency. */
@Injectable()
export class StatementMonth {
  readonly #service = inject(ConciliationService);
  readonly #bankFetch = inject(BankFetch);
  readonly #notices = inject(NoticeService);
  readonly #stale = new Subject<void>();
  readonly #reply = signal<{ shown: Shown; list: ConciliationList } | undefined>(undefined);
  /**
   * Applies to one first-page request: #first copies and resets it, so a later restart doesn't ask
   * the bank unless told to again.
   */
  #askBank = false;

  readonly shown = signal<Shown | undefined>(undefined);
  /** The version of the statement on screen, which is sent with every save. */
  refreshKey = '';
  /** The number of running saves. Each changes the server's version. */
  conciliationsTransactionUpdating = 0;
  readonly gettingMoreTransactions = signal(false);
  readonly retrievingNewTransactions = signal(false);
  readonly gettingDayValues = signal(false);

  readonly lines = pagedList({
    question: this.shown,
    key: (line: ConciliationTransaction) => line.id,
    load: (cursor, shown) => (cursor ? this.#further(shown, Number(cursor)) : this.#first(shown)),
  });
  /**
   * Compares object identity, so the old reply is hidden as soon as `shown` gets another object,
   * even one with the same account and month.
   */
  readonly conciliations = computed(() => (this.#reply()?.shown === this.shown() ? this.#reply()?.list : undefined));
  /** The bank's balance before the month. Known after the last page, because the month's first day comes last. */
  readonly lastMonthConciliation = computed(() => {
    const list = this.conciliations();
    if (!list || !this.lines.ended()) return undefined;
    return previousBankBalance(list.conciliations, this.lines.rows(), this.shown()!.month);
  });
  readonly #days = computed(() => Map.groupBy(this.lines.rows(), (line) => line.paid_at));

  constructor() {
    // The outer switchMap drops both a waiting timer and a running request when new values are
    // wanted, so only the last reply is merged. #readBalances catches its own errors, because an
    // error here would end the subscription and later calls would read nothing.
    this.#stale
      .pipe(
        switchMap(() => timer(SETTLE).pipe(switchMap(() => this.#readBalances()))),
        takeUntilDestroyed(),
      )
      .subscribe();
  }

  /** A day's balances according to bank and agency, and the sum of its lines. */
  day(day: Day): { bank: number; book: number; day_value: number } {
    const list = this.conciliations();
    // Deleted lines don't count here, although previousBankBalance does subtract them. A day
    // without lines or entries gives 0.
    const lines = (this.#days().get(day) ?? []).filter(({ status }) => status !== 'deleted');
    return {
      bank: list?.conciliations.find((entry) => entry.conciliation_paid_at === day)?.conciliation_balance ?? 0,
      book: list?.financial_values.find((entry) => entry.financial_paid_at === day)?.financial_balance ?? 0,
      day_value: sumMoney(lines.map(({ value }) => value)),
    };
  }

  /** Reads the pages again that the user has opened so far. */
  reload({ askBank = false } = {}): void {
    this.#askBank = askBank;
    this.retrievingNewTransactions.set(true);
    this.lines.restart();
  }

  getNewDayValues(): void {
    this.gettingDayValues.set(true);
    this.#stale.next();
  }

  /**
   * Asks again POLL after each reply that says the server is still reading, and lets only the
   * finished reply through as a page. `reload` goes out with the first request alone, since the
   * polls use the bare `query`. `refreshKey` also comes from the first reply, because its tap sits
   * before `expand`.
   */
  #first(shown: Shown): Observable<RowsPage<ConciliationTransaction>> {
    const reload = this.#askBank;
    this.#askBank = false;
    const query = { page: 1, getting_more_transactions: true };
    return this.#ask(shown, { ...query, reload }).pipe(
      tap((list) => (this.refreshKey = list.refresh_key)),
      expand((list) =>
        list.getting_more_transactions ? timer(POLL).pipe(switchMap(() => this.#ask(shown, query))) : EMPTY,
      ),
      tap({
        next: (list) => this.#setFetching(list.getting_more_transactions),
        error: () => this.#setFetching(false),
      }),
      filter((list) => !list.getting_more_transactions),
      map((list) => {
        this.#reply.set({ shown, list });
        return toPage(list);
      }),
      finalize(() => {
        this.retrievingNewTransactions.set(false);
        // Still true only if the load was cancelled while polling, since a finished reply and an
        // error both reset it. BankFetch then takes over the polling.
        if (!this.gettingMoreTransactions()) return;
        this.gettingMoreTransactions.set(false);
        this.#bankFetch.goOn(() => this.#ask(shown, query).pipe(map((list) => list.getting_more_transactions)));
      }),
    );
  }

  #further(shown: Shown, page: number): Observable<RowsPage<ConciliationTransaction>> {
    const key = this.refreshKey;
    return this.#ask(shown, { page }).pipe(
      map((list) => {
        // Our own saves change the key too, so only reload without them.
        const quiet = !this.conciliationsTransactionUpdating && key === this.refreshKey;
        // The microtask lets this page be delivered before the list restarts. `quiet` also
        // compares keys because a save that began and ended during the request has changed
        // `refreshKey`, while the counter is back at 0.
        if (quiet && list.refresh_key && list.refresh_key !== key) queueMicrotask(() => this.reload());
        this.#change(shown, (now) => ({ financial_values: [...now.financial_values, ...list.financial_values] }));
        return toPage(list);
      }),
    );
  }

  #readBalances(): Observable<unknown> {
    const shown = this.shown()!;
    const latest = (): number | undefined => this.conciliations()?.financial_values[0]?.financial_balance;
    const before = latest();
    return this.#ask(shown, { page: 1, get_financial_values: true }).pipe(
      tap((list) => {
        this.gettingDayValues.set(false);
        // The reply replaces as many entries at the front as it has, and those from further pages
        // stay: with 5 stored and 2 read, the 2 new ones are followed by the last 3.
        this.#change(shown, ({ financial_values, conciliations }) => ({
          financial_values: [...list.financial_values, ...financial_values.slice(list.financial_values.length)],
          conciliations: [...list.conciliations, ...conciliations.slice(list.conciliations.length)],
          last_financial_balance: list.last_financial_balance,
        }));
        if (latest() !== before) this.#notices.show('balance_updated');
      }),
      catchError(() => {
        this.gettingDayValues.set(false);
        return EMPTY;
      }),
    );
  }

  #change(shown: Shown, changes: (list: ConciliationList) => Partial<ConciliationList>): void {
    this.#reply.update((reply) =>
      reply?.shown === shown ? { shown, list: { ...reply.list, ...changes(reply.list) } } : reply,
    );
  }

  #ask({ account, month: day }: Shown, query: ConciliationQuery): Observable<ConciliationList> {
    const { month, year } = partsOf(day);
    const usual = { getting_more_transactions: false, reload: false, get_financial_values: false };
    return this.#service.getConciliations(account.db_id!, {
      ...usual,
      ...query,
      pjbank_account: !!account.has_integration,
      month,
      year,
    });
  }

  #setFetching(running: boolean): void {
    // The server may still be reading for another statement, which was closed.
    if (running || !this.#bankFetch.goesOn) this.#bankFetch.set(running);
    // Follows this statement alone, so it becomes false even while BankFetch goes on for a closed
    // one.
    this.gettingMoreTransactions.set(running);
  }
}

function toPage({ items, next_page }: ConciliationList): RowsPage<ConciliationTransaction> {
  return { rows: items, cursor: next_page ? String(next_page) : '' };
}
