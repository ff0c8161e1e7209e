/*
 * Sends entries of landlord accounts to the server and turns its answers into complete entries.
 * Reads pass through keepLevel first and are then filled, so callers needn't handle missing known
 * fields. Writes send the whole record as JSON and answer just `true`, so a caller that needs the
 * stored state must read it again. Attachments go through the service that is told which kind of
 * entry they belong to.
 */
import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { ApiUrlService } from '#core/requests/api-url.service';
import { type QueryValue, toQueryText } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import { type EntryAttachment, EntryAttachmentsService } from '../entry-attachments.service';
import type { RepeatOptions } from '../financial-transactions.service';
import { keepLevel } from '../keep-level';
import {
  fillLandlordTransaction,
  type LandlordTransaction,
  type LandlordTransactionFilter,
  type LandlordTransactionList,
  type PayoutCheck,
} from './landlord-account';

/** Reads and writes entries of landlord accounts. Errors contain the server's message. */
@Injectable({ providedIn: 'root' })
export class LandlordTransactionsService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);
  readonly #permissions = inject(PermissionStoreService);
  readonly #attachments = inject(EntryAttachmentsService);

  /**
   * A missing list of days becomes an empty one, but each day must bring its `transactions`. `map`
   * also hands the index to fillLandlordTransaction, which ignores it; a second parameter there
   * would receive that index.
   */
  getList(accountId: string, query?: LandlordTransactionFilter): Observable<LandlordTransactionList> {
    return this.#requests
      .new_get<LandlordTransactionList>(`${this.#account(accountId)}/transactions`, toQueryText({ ...query }))
      .pipe(
        map(keepLevel(this.#permissions, 'lease_management')),
        map((list) => ({
          ...list,
          transactions: (list.transactions ?? []).map((day) => ({
            ...day,
            transactions: day.transactions.map(fillLandlordTransaction),
          })),
        })),
      );
  }

  /**
   * keepLevel gets the server's own answer, before the entry is filled.
   */
  get(accountId: string, id: string, query?: Record<string, QueryValue>): Observable<LandlordTransaction> {
    return this.#requests
      .new_get<LandlordTransaction>(this.#one(accountId, id), toQueryText({ ...query }))
      .pipe(map(keepLevel(this.#permissions, 'lease_management')), map(fillLandlordTransaction));
  }

  /** The server doesn't return the new entry's key. */
  create(accountId: string, record: LandlordTransaction & Partial<PayoutCheck>): Observable<true> {
    // For a payout, `available_before` travels in the same body as the entry. JSON.stringify sends
    // fields that are null but drops those that are undefined.
    return this.#requests
      .new_post(`${this.#account(accountId)}/transactions`, JSON.stringify(record))
      .pipe(map(() => true as const));
  }

  /**
   * Posts to the entry's own address, so the record must carry its `landlord_transaction_id`.
   */
  update(
    accountId: string,
    record: LandlordTransaction,
    options?: Pick<RepeatOptions, 'update_all'>,
  ): Observable<true> {
    // The body is taken up by the record, so the options go into the address. The question mark is
    // added by hand here, and only with options; for reads and deletes, the query text is a
    // separate argument.
    const address =
      this.#one(accountId, record.landlord_transaction_id ?? '') + (options ? `?${toQueryText({ ...options })}` : '');
    return this.#requests.new_post(address, JSON.stringify(record)).pipe(map(() => true as const));
  }

  /** The server only deletes entries with a lease's item and an invoice if `confirmed_delete` is set. */
  delete(
    accountId: string,
    id: string,
    options?: Pick<RepeatOptions, 'delete_all'> & { confirmed_delete?: true },
  ): Observable<true> {
    // Without options the query is built from an empty object, so `confirmed_delete` is sent only
    // when the caller asks for it.
    return this.#requests
      .new_delete(this.#one(accountId, id), toQueryText({ ...options }))
      .pipe(map(() => true as const));
  }

  /**
   * The field name tells the shared service what the id refers to. Without an id, it receives
   * undefined.
   */
  uploadAttachment(attachment: EntryAttachment, landlordTransactionId?: string): Observable<EntryAttachment> {
    return this.#attachments.upload(attachment, 'landlord_transaction_id', landlordTransactionId);
  }

  deleteAttachment(attachmentId: string): Observable<true> {
    return this.#attachments.delete(attachmentId);
  }

  #account(id: string): string {
    return `${this.#api.apiUrl()}/financial/landlord/account/${encodeURIComponent(id)}`;
  }

  /**
   * Both ids are encoded separately, so account '5' and entry '9' give '/account/5/transaction/9'
   * after the common start.
   */
  #one(accountId: string, id: string): string {
    return `${this.#account(accountId)}/transaction/${encodeURIComponent(id)}`;
  }
}
