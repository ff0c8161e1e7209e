import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { toQueryText } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import type { Advert, AdvertAnswer, AdvertList, AdvertLogsPage, PropertyAdvertSummary } from './advert';

/** Reads and changes the agency's adverts on listing portals. */
@Injectable({ providedIn: 'root' })
export class AdvertsService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  /** The adverts and, if asked for, the partner networks, with the user's level on both. */
  getAdverts(withNetworks: boolean): Observable<AdvertList> {
    return this.#requests
      .new_get<Omit<AdvertList, 'accessLevel'>>(
        `${this.#api.apiUrl()}/adverts`,
        toQueryText({ with_networks: withNetworks }),
      )
      .pipe(map(({ body, accessLevel }) => ({ ...body, ...(accessLevel && { accessLevel }) })));
  }

  getAdvert(key: string): Observable<Advert> {
    return this.#get(this.#one(key));
  }

  /** The server decides whether a new advert is active. */
  create({ db_key: _key, active: _active, ...advert }: Advert): Observable<AdvertAnswer> {
    return this.#requests.new_post(`${this.#api.apiUrl()}/adverts`, JSON.stringify({ advert }));
  }

  /** Fails with status 409 if the portal doesn't know the agency's client code. */
  update(advert: Advert): Observable<AdvertAnswer> {
    return this.#requests.new_post(this.#one(advert.db_key ?? ''), JSON.stringify({ advert }));
  }

  getAdvertLogsReport(advertKey: string, cursor: string): Observable<AdvertLogsPage> {
    return this.#get(`${this.#one(advertKey)}/logs`, cursor && toQueryText({ cursor }));
  }

  getPropertyAdverts(propertyDbId: string | number): Observable<PropertyAdvertSummary[]> {
    return this.#get(`${this.#api.apiUrl()}/property/${propertyDbId}/adverts`);
  }

  #get<T>(address: string, query = ''): Observable<T> {
    return this.#requests.read<T>(address, query);
  }

  #one(key: string): string {
    return `${this.#api.apiUrl()}/advert/${encodeURIComponent(key)}`;
  }
}
