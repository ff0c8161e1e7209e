/*
 * Reads a landlord's account with its paid, predicted and overdue entries and offers the result as
 * signals. A call to open must come first, as it sets the id and filter that the other readings
 * use. A full reading replaces everything, while doInfinite adds one page to a single list. Both
 * keep their subscription in the same field, so a new full reading cancels whatever is still under
 * way.
 */
import { DestroyRef, inject, Injectable, signal } from '@angular/core';
import { forkJoin, type Observable, type Subscription } from 'rxjs';
import { toCents } from '#core/money/money';
import { NoticeService } from '#core/notices/notice.service';
import type {
  LandlordAccount,
  LandlordTransactionDayGroup,
  LandlordTransactionFilter,
  LandlordTransactionList,
  LandlordTransactionStatus as Status,
} from '../landlord-account';
import { LandlordAccountsService } from '../landlord-accounts.service';
import { LandlordTransactionsService } from '../landlord-transactions.service';
import { groupTransaction } from './day-groups';

interface Days {
  days: LandlordTransactionDayGroup[];
  /**
   * Passed back to ask for the following page; an empty value means that there is none.
   */
  next: string;
}

const NOT_READ = 'landlord_get_account_transactions_list_error';

/** The data of one landlord's account. The balance comes from the server, as the lists may be filtered. */
@Injectable()
export class LandlordBook {
  readonly #accounts = inject(LandlordAccountsService);
  readonly #entries = inject(LandlordTransactionsService);
  readonly #notices = inject(NoticeService);
  #id = '';
  #filter: LandlordTransactionFilter = {};
  #reading?: Subscription;

  readonly account = signal<LandlordAccount | undefined>(undefined);
  /** Undefined until all three lists have been read. */
  readonly lists = signal<Record<Status, Days> | undefined>(undefined);
  readonly hasInvoiceOverdue = signal(false);
  readonly busy = signal(false);
  /** A translation key. */
  readonly failure = signal('');

  constructor() {
    inject(DestroyRef).onDestroy(() => this.#reading?.unsubscribe());
  }

  open(id: string, filter: LandlordTransactionFilter): void {
    // A mere change of filter keeps the account on view, but the balance of one landlord must not
    // appear under another.
    if (id !== this.#id) this.account.set(undefined);
    [this.#id, this.#filter] = [id, filter];
    this.hasInvoiceOverdue.set(false);
    this.getAccountTransactions();
  }

  getAccountTransactions(): void {
    // Also stops a page still being read, whose answer would otherwise put the old lists back.
    this.#reading?.unsubscribe();
    this.lists.set(undefined);
    this.busy.set(true);
    this.failure.set('');
    const account = this.#accounts.get(this.#id);
    const pages = { paid: this.#page('paid'), predicted: this.#page('predicted'), overdue: this.#page('overdue') };
    // Answers only when all four requests have completed. If one fails, none of the new data is
    // shown, and the lists stay undefined.
    this.#reading = forkJoin({ account, ...pages }).subscribe({
      next: (answers) => {
        const first = (status: Status): Days => withPage([], answers[status], status);
        this.account.set(answers.account);
        this.hasInvoiceOverdue.set(!!answers.paid.has_invoice_overdue);
        this.lists.set({ paid: first('paid'), predicted: first('predicted'), overdue: first('overdue') });
        this.busy.set(false);
      },
      error: () => {
        this.#notices.error(NOT_READ);
        this.failure.set(NOT_READ);
        this.busy.set(false);
      },
    });
  }

  /** Shows the balance without a deleted entry until the account has been read again. */
  takeOff(value: number): void {
    // A balance of 500 without an entry of 120 becomes 380. If no account has been read, it stays
    // undefined.
    this.account.update((account) => account && { ...account, balance: toCents(account.balance - value) });
  }

  doInfinite(status: Status): void {
    const lists = this.lists();
    // The busy check keeps the same page from being requested, and added, twice.
    if (this.busy() || !lists?.[status].next) return;
    this.busy.set(true);
    this.#reading = this.#page(status, lists[status].next).subscribe({
      next: (page) => {
        // The lists captured before the request are still current, since busy blocks other pages
        // and a full reading cancels this one.
        this.lists.set({ ...lists, [status]: withPage(lists[status].days, page, status) });
        this.busy.set(false);
      },
      // The lists and their page mark are left alone, so a later call can ask for the same page
      // again.
      error: () => {
        this.#notices.error(NOT_READ);
        this.busy.set(false);
      },
    });
  }

  #page(status: Status, page?: string): Observable<LandlordTransactionList> {
    return this.#entries.getList(this.#id, { ...this.#filter, status, page });
  }
}

const withPage = (days: Days['days'], page: LandlordTransactionList, status: Status): Days => ({
  days: groupTransaction(days, page.transactions, status),
  next: page.next_page,
});
