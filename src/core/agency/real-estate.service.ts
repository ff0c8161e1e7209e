/*
 * Reads agency data from the API's `/real-estate` address and posts the agency's own data back to
 * it. Saving also refreshes the device's copy of the regional settings through
 * `keepRegionalSettings`.
 */
import { inject, Injectable } from '@angular/core';
import { map, type Observable, tap } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';
import { keepRegionalSettings } from './parameters.service';
import type { RealEstate } from './real-estate';

/** The agency's own data, and the public data of partner agencies. */
@Injectable({ providedIn: 'root' })
export class RealEstateService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  get(database?: string): Observable<RealEstate> {
    // Without a database, or with an empty one, the address has no last segment; encoding keeps a
    // "/" in the name from splitting the path.
    const address = `${this.#api.apiUrl()}/real-estate${database ? `/${encodeURIComponent(database)}` : ''}`;
    return this.#requests.read<RealEstate>(address);
  }

  update(data: RealEstate): Observable<string> {
    return this.#requests
      .new_post<{ db_key: string }>(`${this.#api.apiUrl()}/real-estate`, JSON.stringify({ real_estate_data: data }))
      .pipe(
        tap(() => keepRegionalSettings(data.regional_settings)),
        map((reply) => reply.db_key),
      );
  }
}
