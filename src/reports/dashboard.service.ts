import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { toQueryText } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import type { PropertiesByStatus, PropertyMatch, SiteAnalytics } from './dashboard-answers';

/** The summaries that the home page's cards show. */
@Injectable({ providedIn: 'root' })
export class DashboardService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  getPropertyMatchs(): Observable<PropertyMatch[]> {
    return this.#get('/property/match-reports');
  }

  getSiteAnalytics(): Observable<SiteAnalytics> {
    return this.#get('/reports/site-analytics');
  }

  /** Of the whole agency, or of the user's own properties. */
  getPropertiesDataAverage(allBrokers: boolean): Observable<PropertiesByStatus> {
    return this.#get(
      '/reports/properties',
      toQueryText({ report_name: 'property_by_status', ...(allBrokers && { all_brokers: true }) }),
    );
  }

  #get<T>(path: string, query = ''): Observable<T> {
    return this.#requests.new_get<T>(this.#api.apiUrl() + path, query, false, false).pipe(map(({ body }) => body));
  }
}
