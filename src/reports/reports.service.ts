import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';
import { fillReport, type Report, type ReportGroups, type ReportOutline, type ReportStructure } from './report';
import type { OfferLetterRequest, ReportQuestion, ReportView } from './report-view';
import type { UserPerformanceReport } from './user-performance';

/** Reads and saves reports. Exported files are made later; the user gets a notification when one is ready. */
@Injectable({ providedIn: 'root' })
export class ReportsService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  /** The sources and fields that the user can build reports on. */
  getReportStructures(): Observable<ReportStructure[]> {
    return this.#get('/reports/structures');
  }

  /** The reports that the user may open, by source. */
  getReports(): Observable<ReportGroups> {
    return this.#get('/reports');
  }

  getReport(key: string): Observable<Report> {
    return this.#get<Report>(this.#one(key)).pipe(map(fillReport));
  }

  getReportOutline(key: string, token: string | null): Observable<ReportOutline> {
    return token ? this.#get(`${this.#shared(key, token)}/outline`) : this.getReport(key);
  }

  /** Creates a report, or changes the given fields of a stored one. */
  saveReport(report: Partial<Report> & Pick<Report, 'db_id'>): Observable<{ db_id: string }> {
    const path = report.db_id ? this.#one(report.db_id) : '/reports';
    return this.#post(path, { report });
  }

  deleteReport(key: string): Observable<unknown> {
    return this.#requests.new_delete(this.#api.apiUrl() + this.#one(key));
  }

  /** Reads the result; null when there is nothing to show. With a token no sign-in is needed. */
  getReportView(key: string, token: string | null, query: string): Observable<ReportView | null> {
    const path = token ? this.#shared(key, token) : `${this.#one(key)}/view`;
    return this.#get<ReportView | Record<string, never> | null>(path, query).pipe(
      map((view) => (view && 'source' in view ? (view as ReportView) : null)),
    );
  }

  exportReport(key: string, format: 'pdf' | 'csv', asked: ReportQuestion): Observable<unknown> {
    return this.#post(`${this.#one(key)}/export`, { ...asked, format });
  }

  /** The public link; undefined while the report isn't shared. */
  getReportExternalAccess(key: string): Observable<{ link?: string }> {
    return this.#get(`${this.#one(key)}/link`);
  }

  generateLink(key: string): Observable<{ link: string }> {
    return this.#post(`${this.#one(key)}/link`, {});
  }

  revokeLink(key: string): Observable<unknown> {
    return this.#requests.new_delete(`${this.#api.apiUrl()}${this.#one(key)}/link`);
  }

  generateOfferLetterReportLink(letter: OfferLetterRequest): Observable<unknown> {
    return this.#post('/reports/offer-letter', letter);
  }

  /** An empty object or null when there are no figures. */
  getUserPerformance(uid: string): Observable<UserPerformanceReport | Record<string, never> | null> {
    return this.#get(`/user/${encodeURIComponent(uid)}/performance`);
  }

  #one(key: string): string {
    return `/report/${encodeURIComponent(key)}`;
  }

  #shared(key: string, token: string): string {
    return `/reports/${encodeURIComponent(key)}/view/${encodeURIComponent(token)}`;
  }

  #get<T>(path: string, query = ''): Observable<T> {
    return this.#requests.read<T>(this.#api.apiUrl() + path, query);
  }

  #post<T>(path: string, body: object): Observable<T> {
    return this.#requests.new_post<T>(this.#api.apiUrl() + path, JSON.stringify(body));
  }
}
