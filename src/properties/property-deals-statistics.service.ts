/*
 * Requests the deal statistics of one property and completes the reply before emitting it. The
 * reply is typed as partial, so `fill` combines it with a base in which `deals` and `contacts` are
 * empty lists, and screens can rely on the full type.
 */
import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';
import { fill } from '#core/utils/fill';
import type { PropertyDealStatistics } from './property-answers';

/** Reads the deals of a property, and the contacts to whom it was shown. */
@Injectable({ providedIn: 'root' })
export class PropertyDealsStatisticsService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  getPropertyDealStatistics(dbId: string | number): Observable<PropertyDealStatistics> {
    return this.#requests
      .read<Partial<PropertyDealStatistics>>(
        `${this.#api.apiUrl()}/property/${encodeURIComponent(dbId)}/deals-statistics`,
      )
      .pipe(map((given) => fill<PropertyDealStatistics>({ deals: [], contacts: [] }, given)));
  }
}
