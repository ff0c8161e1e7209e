import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type { Day } from '#core/dates/day';
import type { ApiResponse } from '#core/requests/api-response';
import { ApiUrlService } from '#core/requests/api-url.service';
import { toQueryText } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import type {
  BirthdayContact,
  MediaSourceReport,
  PropertiesByStatus,
  PropertyMatch,
  SiteAnalytics,
} from './dashboard-answers';
import type { UserPerformanceReport } from './user-performance';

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

  getMediaSourceReport(): Observable<MediaSourceReport> {
    return this.#get('/reports/media-sources');
  }

  /** One report for each user of the agency. */
  getTeamPerformance(): Observable<UserPerformanceReport[]> {
    return this.#get('/users/performance');
  }

  /** Among all contacts, or the user's own. The reply's level is the user's on other people's contacts. */
  getBirthdays(day: Day, allContacts: boolean): Observable<ApiResponse<BirthdayContact[]>> {
    const query = toQueryText({ day, ...(allContacts && { all_contacts: true }) });
    return this.#requests.new_get(`${this.#api.apiUrl()}/reports/birthdays`, query);
  }

  #get<T>(path: string, query = ''): Observable<T> {
    return this.#requests.read<T>(this.#api.apiUrl() + path, query);
  }
}
