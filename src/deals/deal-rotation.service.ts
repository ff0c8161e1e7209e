/*
 * Reads and changes the rules by REST requests. The list and new rules go through
 * "/deals-rotations", while a single rule is addressed by its key under "/deal-rotation/". No
 * rules are kept here, so a screen has to read them again to see what the server made of a change.
 */
import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { toQueryText } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import type { DealRotation, DealRotationFilter } from './deal-rotation';

/** The agency's rules that assign deals to users. */
@Injectable({ providedIn: 'root' })
export class DealRotationService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  getDealsRotations({ type, active }: DealRotationFilter): Observable<{ rotations: DealRotation[] }> {
    // If one of the two is set, both are sent: type "rotation" alone gives
    // "type=rotation&active=". With neither, the query stays empty.
    const query = type || active ? toQueryText({ type, active }) : '';
    return this.#requests.read<{ rotations: DealRotation[] }>(`${this.#api.apiUrl()}/deals-rotations`, query);
  }

  getDealRotation(id: string | number): Observable<DealRotation> {
    return this.#requests.read<DealRotation>(this.#one(id));
  }

  createDealRotation(rotation: DealRotation): Observable<unknown> {
    return this.#requests.new_post(`${this.#api.apiUrl()}/deals-rotations`, JSON.stringify({ rotation }));
  }

  /**
   * The key in the path comes from the rule itself, so this is for rules that the server already
   * knows.
   */
  updateDealRotation(rotation: DealRotation): Observable<unknown> {
    return this.#requests.new_post(this.#one(rotation.db_id), JSON.stringify({ rotation }));
  }

  /**
   * The server's reply is dropped and any success becomes `true`. Errors pass through unchanged.
   */
  deleteDealRotation(rotation: Pick<DealRotation, 'db_id'>): Observable<true> {
    return this.#requests.new_delete(this.#one(rotation.db_id)).pipe(map(() => true as const));
  }

  #one(id: string | number | null): string {
    return `${this.#api.apiUrl()}/deal-rotation/${encodeURIComponent(id ?? '')}`;
  }
}
