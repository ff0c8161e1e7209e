/*
 * Reads, creates, changes and deletes the reasons for losing deals over REST. Creating and
 * changing post the same body and differ only in the path, which carries the key for an existing
 * reason. Nothing is cached here.
 */
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { queryPair } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import type { DealLostReason } from './deal-lost-reason';

@Injectable({ providedIn: 'root' })
export class DealLostReasonService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  /** Reads all reasons, or only the active ones if `active` is "true". */
  getDealLostReasons(active?: string): Observable<{ deals_lost_reasons: DealLostReason[] }> {
    // Only undefined leaves the parameter out; "false" is sent like any other text.
    const query = active === undefined ? '' : queryPair('active', active);
    return this.#requests.read<{ deals_lost_reasons: DealLostReason[] }>(this.#path(), query);
  }

  createDealLostReason(reason: DealLostReason): Observable<unknown> {
    return this.#requests.new_post(this.#path(), JSON.stringify({ deals_lost_reason: reason }));
  }

  /**
   * The key is passed separately, since `db_id` in the reason can be null.
   */
  updatedDealLostReason(reason: DealLostReason, id: number | string): Observable<unknown> {
    return this.#requests.new_post(this.#path(id), JSON.stringify({ deals_lost_reason: reason }));
  }

  deleteDealLostReason(id: number | string): Observable<unknown> {
    return this.#requests.new_delete(this.#path(id));
  }

  #path(id?: number | string): string {
    // The comparison with undefined keeps a key of 0 in the path.
    return `${this.#api.apiUrl()}/deal/lost-reason${id === undefined ? '' : `/${encodeURIComponent(id)}`}`;
  }
}
