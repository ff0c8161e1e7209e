import { inject, Injectable } from '@angular/core';
import { catchError, map, type Observable, throwError } from 'rxjs';
import type { Day } from '#core/dates/day';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { ApiUrlService } from '#core/requests/api-url.service';
import { toQueryText } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import type {
  ConciliationList,
  ConciliationQuery,
  ConciliationTransaction,
  ConciliationTransactionItem,
} from './conciliation';
import { keepLevel } from './keep-level';

/** Compares an account's bank statement with the agency's transactions. */
@Injectable({ providedIn: 'root' })
export class ConciliationService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);
  readonly #permissions = inject(PermissionStoreService);

  getConciliations(accountId: string, query?: ConciliationQuery): Observable<ConciliationList> {
    return this.#requests
      .new_get<ConciliationList>(`${this.#account(accountId)}/transactions`, toQueryText({ ...query }))
      .pipe(map(keepLevel(this.#permissions, 'finances')));
  }

  /** Transactions that match a statement line by day and value. Rejects with undefined. */
  getConciliationMatch(dueDate: Day, value: number, accountId?: string): Observable<ConciliationTransactionItem[]> {
    const query = toQueryText({ due_date: dueDate, value, ...(accountId && { account_id: accountId }) });
    return this.#requests
      .read<ConciliationTransactionItem[]>(`${this.#api.apiUrl()}/financial/transactions/conciliation-match`, query)
      .pipe(catchError(() => throwError(() => undefined)));
  }

  /** Links the line to the transactions in `line.transactions`, and to no others. */
  updateConciliationTransaction(
    accountId: string,
    line: ConciliationTransaction,
  ): Observable<{ refresh_key: string; reload: boolean }> {
    return this.#requests
      .new_post<{ refresh_key: string; reload: boolean }>(this.#line(accountId, line), JSON.stringify(line))
      .pipe(orFalse());
  }

  /** Imports the account's statement from an OFX file. */
  uploadFile(file: File, accountId: string): Observable<true> {
    const form = new FormData();
    form.append('uploadFile', file, file.name);
    return this.#requests.new_postForm(this.#account(accountId), form).pipe(
      map(() => true as const),
      orFalse(),
    );
  }

  /** Removes the last imported file with its lines, links and balance. */
  undoImport(accountId: string, fileId: string): Observable<unknown> {
    return this.#requests.new_delete(`${this.#account(accountId)}/file/${encodeURIComponent(fileId)}`);
  }

  /** The server keeps the line and marks it as deleted. */
  deleteConciliationTransaction(accountId: string, line: ConciliationTransaction): Observable<true> {
    return this.#requests.new_delete(this.#line(accountId, line)).pipe(
      map(() => true as const),
      orFalse(),
    );
  }

  #account(id: string): string {
    return `${this.#api.apiUrl()}/financial/account/${encodeURIComponent(id)}/conciliation`;
  }

  #line(accountId: string, { id }: ConciliationTransaction): string {
    return `${this.#account(accountId)}/transaction/${encodeURIComponent(id)}`;
  }
}

/** Makes writes reject with false. */
function orFalse<T>(): (source: Observable<T>) => Observable<T> {
  return catchError(() => throwError(() => false));
}
