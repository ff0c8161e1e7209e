import { inject, Injectable } from '@angular/core';
import { catchError, EMPTY, map, type Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { queryPair } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import { activeProposal, type PropertyReserve } from './property-reserve';

/** The REST requests for reserves and proposals. */
@Injectable({ providedIn: 'root' })
export class PropertyReserveService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  /** The reserves of a deal, a property or a contact, depending on the query. */
  getReserveList(query: string): Observable<PropertyReserve[]> {
    return this.#requests.read<PropertyReserve[]>(`${this.#api.apiUrl()}/property-reserves`, query);
  }

  getReserve(id: number | string): Observable<PropertyReserve> {
    return this.#requests.read<PropertyReserve>(this.#one(id));
  }

  createReserve(reserve: Partial<PropertyReserve>): Observable<{ db_id: number }> {
    return this.#requests.new_record(`${this.#api.apiUrl()}/property-reserves`, JSON.stringify({ reserve }), 'db_id');
  }

  updateReserve(reserve: PropertyReserve): Observable<unknown> {
    return this.#requests.new_post(this.#one(reserve.db_id ?? ''), JSON.stringify({ reserve }));
  }

  deleteReserve(id: number | string): Observable<'reserve_deleted'> {
    return this.#requests.new_delete(this.#one(id)).pipe(map(() => 'reserve_deleted' as const));
  }

  /**
   * The active proposal for a property (if `key` is a number) or of a deal (if it is a text). Undefined if the request
   * fails.
   */
  checkProposalsExists(key: number | string): Observable<PropertyReserve | undefined> {
    const query = queryPair(typeof key === 'number' && key !== 0 ? 'property_id' : 'deal_id', key);
    return this.getReserveList(query).pipe(
      map((reserves) => activeProposal(reserves)),
      catchError(() => EMPTY),
    );
  }

  #one(id: number | string): string {
    return `${this.#api.apiUrl()}/property-reserve/${encodeURIComponent(id)}`;
  }
}
