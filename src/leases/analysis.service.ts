/*
 * Reads, creates, updates and deletes credit analyses through the API, and reads the fees for
 * them. Reads go through `#get`, and paths to a single analysis come from `#one`. The base address
 * is asked for at each call instead of being kept.
 */
import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { toQueryText } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import type { AnalysisFeeValues, AnalysisFilter, AnalysisPage, CfAnalysis } from './analysis';

/** Credit analyses of tenants and guarantors. Methods fail with the request's own error. */
@Injectable({ providedIn: 'root' })
export class AnalysisService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  getAnalysisList(filter?: AnalysisFilter, cursor = ''): Observable<AnalysisPage> {
    // An empty cursor is left out of the query. Without a filter there is no query at all, so a
    // cursor has an effect only together with a filter.
    return this.#get('/cf-analysis', filter && toQueryText({ ...filter, ...(cursor && { cursor }) }));
  }

  getAnalysis(id: string): Observable<CfAnalysis> {
    return this.#get(this.#one(id));
  }

  /**
   * The server sends an analysis with status "send_to_analysis" to the provider at once and answers with its new
   * status.
   */
  insertAnalysis(analysis: CfAnalysis): Observable<CfAnalysis> {
    return this.#requests.new_record(`${this.#api.apiUrl()}/cf-analysis`, JSON.stringify(analysis), 'db_id');
  }

  updateAnalysis(analysis: CfAnalysis): Observable<CfAnalysis> {
    // The analysis must already be stored, because its `db_id` is part of the path.
    return this.#requests.new_post(this.#api.apiUrl() + this.#one(analysis.db_id ?? ''), JSON.stringify(analysis));
  }

  deleteAnalysis(id: string): Observable<'analysis_deleted'> {
    // The server's answer is replaced by a fixed key.
    return this.#requests.new_delete(this.#api.apiUrl() + this.#one(id)).pipe(map(() => 'analysis_deleted' as const));
  }

  getAnalysisFeeValues(): Observable<AnalysisFeeValues> {
    return this.#get('/analysis-fee');
  }

  #one(id: string): string {
    // Encoding keeps the id within one path segment: "a/b" becomes "a%2Fb".
    return `/cf-analysis/${encodeURIComponent(id)}`;
  }

  #get<T>(path: string, query?: string): Observable<T> {
    return this.#requests.read<T>(this.#api.apiUrl() + path, query);
  }
}
