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

/** Reads the figures of the home page's cards. */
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

  /** Counts the properties of the whole agency, or only the user's own. */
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

  /**
   * Reads the birthdays of all contacts, or of the user's own. The reply's level is the user's level on other users'
   * contacts.
   */
  getBirthdays(day: Day, allContacts: boolean): Observable<ApiResponse<BirthdayContact[]>> {
    const query = toQueryText({ day, ...(allContacts && { all_contacts: true }) });
    return this.#requests.new_get(`${this.#api.apiUrl()}/reports/birthdays`, query);
  }

  #get<T>(path: string, query = ''): Observable<T> {
    return this.#requests.read<T>(this.#api.apiUrl() + path, query);
  }
}
