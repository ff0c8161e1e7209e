/*
 * Reads landlord accounts and their statements from the server. The list and the single account
 * pass through keepLevel with the 'lease_management' permission before the caller gets them, while
 * the statement is returned as it comes. The paths for one account are built in one place.
 */
import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import type { Day } from '#core/dates/day';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { ApiUrlService } from '#core/requests/api-url.service';
import { toQueryText } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import { keepLevel } from '../keep-level';
import type { LandlordAccount, LandlordAccountFilter, LandlordAccountList } from './landlord-account';

/** What a statement covers: one entry, or a range of days. */
export interface OnlendingStatementFilter {
  landlord_transaction_id?: string;
  start_at?: Day;
  end_at?: Day;
}

@Injectable({ providedIn: 'root' })
export class LandlordAccountsService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);
  readonly #permissions = inject(PermissionStoreService);

  /**
   * Without a filter, an empty object goes to toQueryText, so no condition is added.
   */
  getList(filter: LandlordAccountFilter = {}): Observable<LandlordAccountList> {
    return this.#requests
      .new_get<LandlordAccountList>(`${this.#api.apiUrl()}/financial/landlord/accounts`, toQueryText({ ...filter }))
      .pipe(map(keepLevel(this.#permissions, 'lease_management')));
  }

  get(landlordAccountId: string): Observable<LandlordAccount> {
    return this.#requests
      .new_get<LandlordAccount>(this.#one(landlordAccountId))
      .pipe(map(keepLevel(this.#permissions, 'lease_management')));
  }

  /** The landlord's statement as a complete HTML document. */
  getOnlendingStatement(
    landlordAccountId: string,
    filter: OnlendingStatementFilter = {},
  ): Observable<{ body: string }> {
    // Uses `read` and skips keepLevel, as the answer is only typed as a document body.
    return this.#requests.read<{ body: string }>(
      `${this.#one(landlordAccountId)}/onlending-statement`,
      toQueryText({ ...filter }),
    );
  }

  /**
   * Encoding keeps the id within one path segment: 'a/b' becomes 'a%2Fb'.
   */
  #one(id: string): string {
    return `${this.#api.apiUrl()}/financial/landlord/account/${encodeURIComponent(id)}`;
  }
}
