/*
 * Reads and changes transactions of the cash book, turning filters and options into query text.
 * Transactions that come back first pass through keepLevel, which keeps the user's access level
 * under "finances", and are then filled, so that callers needn't check for missing fields. Updates
 * and deletions are reduced to true. Attachments are handed to a service of their own, which takes
 * the name of the key parameter from here.
 */
import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { ApiUrlService } from '#core/requests/api-url.service';
import { queryPair, type QueryValue, toQueryText } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import { type EntryAttachment, EntryAttachmentsService } from './entry-attachments.service';
import {
  fillFinancialTransaction,
  type FinancialTransaction,
  type FinancialTransactionFilter,
  type FinancialTransactionList,
} from './financial-transaction';
import { keepLevel } from './keep-level';

/** "true" also changes or deletes the following repetitions. */
export interface RepeatOptions {
  /**
   * Updates take the first option and deletions the second; each method's signature admits just
   * its own.
   */
  update_all?: 'true' | null;
  delete_all?: 'true' | null;
}

/** Reads and writes the agency's transactions. */
@Injectable({ providedIn: 'root' })
export class FinancialTransactionsService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);
  readonly #permissions = inject(PermissionStoreService);
  readonly #attachments = inject(EntryAttachmentsService);

  getList(filter: FinancialTransactionFilter = {}): Observable<FinancialTransactionList> {
    // Counts, totals, balances and the next page are passed on unchanged. A reply without
    // transactions gives an empty list, so callers can loop over it directly.
    return this.#requests.new_get<FinancialTransactionList>(this.#all(), filterText(filter)).pipe(
      map(keepLevel(this.#permissions, 'finances')),
      map((list) => ({ ...list, transactions: (list.transactions ?? []).map(fillFinancialTransaction) })),
    );
  }

  get(id: string): Observable<FinancialTransaction> {
    return this.#requests
      .new_get<FinancialTransaction>(this.#one(id))
      .pipe(map(keepLevel(this.#permissions, 'finances')), map(fillFinancialTransaction));
  }

  /** Tags that the agency already uses. */
  getTags(): Observable<string[]> {
    return this.#requests.read<string[]>(`${this.#all()}/tags`);
  }

  /** For a repeated transaction, returns the key of the first one. */
  create(transaction: FinancialTransaction): Observable<{ transaction_id: string }> {
    return this.#requests.new_post(this.#all(), JSON.stringify(transaction));
  }

  /** Changes only the given fields. {transaction_id, paid, paid_at} marks a transaction as paid. */
  update(
    transaction: Partial<FinancialTransaction> & { transaction_id: string },
    options?: Pick<RepeatOptions, 'update_all'>,
  ): Observable<true> {
    // The question mark is added only with options: {update_all: 'true'} appends
    // "?update_all=true", and without options the address ends with the key.
    const address = this.#one(transaction.transaction_id) + (options ? `?${toQueryText({ ...options })}` : '');
    return this.#requests.new_post(address, JSON.stringify(transaction)).pipe(map(() => true as const));
  }

  delete(id: string, options: Pick<RepeatOptions, 'delete_all'> = {}): Observable<true> {
    return this.#requests.new_delete(this.#one(id), toQueryText({ ...options })).pipe(map(() => true as const));
  }

  uploadAttachment(attachment: EntryAttachment, transactionId?: string): Observable<EntryAttachment> {
    // With the key "7" the upload goes to an address ending in "?transaction_id=7". The key is
    // optional, as a new transaction has none yet.
    return this.#attachments.upload(attachment, 'transaction_id', transactionId);
  }

  deleteAttachment(attachmentId: string): Observable<true> {
    return this.#attachments.delete(attachmentId);
  }

  #all(): string {
    return `${this.#api.apiUrl()}/financial/transactions`;
  }

  #one(id: string): string {
    // The singular "transaction" addresses one record; the list, the tags and new transactions use
    // the plural.
    return `${this.#api.apiUrl()}/financial/transaction/${encodeURIComponent(id)}`;
  }
}

/** Repeats the parameter for each entry of a list, because names of categories may contain commas. */
function filterText(filter: FinancialTransactionFilter): string {
  // For example, the categories "Luz, gás" and "Casa", no tags and the search "a&b" give
  // category%5B%5D=Luz%2C%20g%C3%A1s&category%5B%5D=Casa&search_text=a%26b. The fields keep the
  // order in which the filter object holds them.
  return Object.entries(filter)
    .flatMap(([key, value]: [string, QueryValue]) => {
      // An unset field yields no pair at all, so the join leaves no stray "&".
      if (value === undefined || value === null || value === '') return [];
      // The name gets "[]" even for a list with one entry. An empty list maps to no pairs and
      // therefore doesn't filter.
      return Array.isArray(value)
        ? value.map((entry) => queryPair(`${key}[]`, entry as string))
        : [queryPair(key, value)];
    })
    .join('&');
}
