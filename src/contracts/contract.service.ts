/*
 * Turns calls about contracts into requests below the API's address. All reads go through `#read`,
 * which records the user's access level before it hands on the body. Both searches build a query,
 * add the cursor and end in `getContracts`. Writes send JSON and, except for creation, reduce the
 * reply to `true`.
 */
import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import type { Day } from '#core/dates/day';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { ApiUrlService } from '#core/requests/api-url.service';
import { queryPair, toQueryText } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import type { Contract, ContractListReply, ContractSearchParams } from './contract';

/** Reads and writes the agency's contracts. Errors are those of the requests. */
@Injectable({ providedIn: 'root' })
export class ContractService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);
  readonly #permissions = inject(PermissionStoreService);

  /**
   * Null fields are left out, so the null `db_id` and `code` of a new contract aren't sent.
   */
  createContract(contract: Partial<Contract>): Observable<{ db_id: string; code: string }> {
    return this.#requests.new_record(`${this.#api.apiUrl()}/contracts`, textOf(contract), 'code');
  }

  getContracts(query = ''): Observable<ContractListReply> {
    return this.#read('/contracts', query);
  }

  getContractByCode(code: string): Observable<Contract> {
    return this.#read(byCode(code));
  }

  /**
   * The contract is addressed by its code, so it must have been saved before. The reply's body is
   * dropped; callers who need the server's values must read the contract again.
   */
  updateContract(contract: Contract): Observable<true> {
    return this.#requests.new_post(this.#api.apiUrl() + byCode(contract.code), textOf(contract)).pipe(map(() => true));
  }

  /** Saves only the checklist. */
  updateChecklist({ code, checklist }: Pick<Contract, 'code' | 'checklist'>): Observable<true> {
    return this.#requests
      .new_post(`${this.#api.apiUrl()}${byCode(code)}/checklist`, JSON.stringify({ checklist }))
      .pipe(map(() => true));
  }

  /**
   * Takes the `db_id`, unlike the reads and updates, which go by code.
   */
  deleteContract(db_id: string): Observable<true> {
    return this.#requests
      .new_delete(`${this.#api.apiUrl()}/contract/${encodeURIComponent(db_id)}`)
      .pipe(map(() => true));
  }

  /**
   * Missing criteria stay in the query as empty values, such as "search_type=". For the next page,
   * repeat the same criteria with the cursor of the last reply.
   */
  searchContracts(
    { search_text, search_type, contact_id, contact_type }: ContractSearchParams,
    cursor?: string | null,
  ): Observable<ContractListReply> {
    return this.getContracts(
      this.urlAddParams(toQueryText({ search_text, search_type, contact_id, contact_type }), cursor),
    );
  }

  searchBySmartList(
    smartList?: string | null,
    startAt?: Day | null,
    endAt?: Day | null,
    cursor?: string | null,
  ): Observable<ContractListReply> {
    return this.getContracts(
      this.urlAddParams(toQueryText({ smart_list: smartList, start_at: startAt, end_at: endAt }), cursor),
    );
  }

  /**
   * Expects a query that isn't empty, since the cursor is joined with "&": "search_text=a" and
   * "x=" give "search_text=a&cursor=x%3D". A null or empty cursor leaves the query as it is.
   */
  urlAddParams(query: string, cursor?: string | null): string {
    return cursor ? `${query}&${queryPair('cursor', cursor)}` : query;
  }

  /** Each reply contains the user's access level on contracts. Without one the user has no access. */
  #read<T>(path: string, query = ''): Observable<T> {
    return this.#requests.new_get<T>(this.#api.apiUrl() + path, query).pipe(
      map(({ body, accessLevel }) => {
        // Runs only for successful replies, and before the body reaches the subscriber, who can
        // therefore rely on the new level.
        this.#permissions.define({ at: 'lease_management', ...(accessLevel && { access_level: accessLevel }) });
        return body;
      }),
    );
  }
}

/**
 * The code is encoded, so a slash in it can't change the path. A null code leaves the last segment
 * empty.
 */
const byCode = (code: string | null): string => `/contract/code/${encodeURIComponent(code ?? '')}`;

/** Leaves out null fields. */
function textOf(contract: Partial<Contract>): string {
  // Only null at the top level is dropped: 0, false and empty texts are sent, and so is a null
  // inside a contact or the price index. `JSON.stringify` itself omits undefined fields.
  return JSON.stringify(Object.fromEntries(Object.entries(contract).filter(([, value]) => value !== null)));
}
