/*
 * Calls the server's account endpoints and hands callers typed replies. The reads, both for the
 * list and for one account, pass through keepLevel, which keeps the access level sent with a reply
 * in the permission store under "finances"; FinancialRights falls back on that store until the
 * user's rules are known. Writes send JSON and leave the level alone. The observables are returned
 * to the caller, and no accounts are cached here.
 */
import { inject, Injectable } from '@angular/core';
import { catchError, map, type Observable, throwError } from 'rxjs';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { ApiUrlService } from '#core/requests/api-url.service';
import { queryPair } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import type { FinancialAccount, FinancialAccountChoices, FinancialAccountList } from './financial-account';
import { keepLevel } from './keep-level';

@Injectable({ providedIn: 'root' })
export class FinancialAccountsService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);
  readonly #permissions = inject(PermissionStoreService);

  /** With `accountsPage`, the accounts with their balances; without, the accounts for pickers. */
  getAccounts(accountsPage: true): Observable<FinancialAccountList>;
  getAccounts(accountsPage?: false): Observable<FinancialAccountChoices>;
  getAccounts(accountsPage?: boolean): Observable<FinancialAccountList | FinancialAccountChoices> {
    // The flag is sent as text, so a call without an argument asks for
    // financial_account_page=undefined, and the server replies with the lists for pickers.
    return this.#requests
      .new_get<FinancialAccountList | FinancialAccountChoices>(
        `${this.#api.apiUrl()}/financial/accounts`,
        queryPair('financial_account_page', String(accountsPage)),
      )
      .pipe(map(keepLevel(this.#permissions, 'finances')));
  }

  /** Rejects with undefined. */
  getAccount(id: string): Observable<FinancialAccount> {
    // The catch comes last, so a failed request and an error thrown while keeping the level both
    // reach the caller as undefined.
    return this.#requests.new_get<FinancialAccount>(this.#one(id)).pipe(
      map(keepLevel(this.#permissions, 'finances')),
      catchError(() => throwError(() => undefined)),
    );
  }

  createAccount(account: FinancialAccount): Observable<{ db_id: string }> {
    return this.#requests.new_post(`${this.#api.apiUrl()}/financial/accounts`, JSON.stringify(account));
  }

  /** Changes only the given fields. {db_id, active} deactivates an account. */
  updateAccount(account: Partial<FinancialAccount> & { db_id: string }): Observable<{ db_id: string }> {
    // The key is sent twice, in the address and in the body.
    return this.#requests.new_post(this.#one(account.db_id), JSON.stringify(account));
  }

  deleteAccount({ db_id }: Pick<FinancialAccount, 'db_id'>): Observable<true> {
    return this.#requests.new_delete(this.#one(db_id ?? '')).pipe(map(() => true as const));
  }

  #one(id: string): string {
    // A single account lives under the singular "account", the list under "accounts". Encoding
    // keeps a key with special characters within one path segment.
    return `${this.#api.apiUrl()}/financial/account/${encodeURIComponent(id)}`;
  }
}
