import { inject, Injectable } from '@angular/core';
import { catchError, map, type Observable, Subject, tap, throwError } from 'rxjs';
import type { ApiResponse } from '#core/requests/api-response';
import { ApiUrlService } from '#core/requests/api-url.service';
import { queryPair, type QueryValue, toQueryText } from '#core/requests/query-text';
import { messageContains, type RequestError } from '#core/requests/request-error';
import { RequestService } from '#core/requests/request.service';
import { commonRefusals } from '#core/requests/server-refusals';
import type { CommissionReportRequest } from './commission-report';
import type { Deal, DealDetails } from './deal';
import type {
  DealBoardFilter,
  DealBoardSearch,
  DealCursor,
  DealQuery,
  DealsGroup,
  FoundDeals,
  PipelineStageSummary,
} from './deal-board';
import type { DealFilter, DealFilterFieldOption } from './deal-filter';
import type { DealsMatchResult, PropertiesMatchResult } from './deal-matches';
import { type DealProfileFilter, paramsFilter } from './deal-profile-filter';

type Told = Pick<ApiResponse, 'accessLevel' | 'rules'>;

/** The REST requests for deals. Errors are `RequestError`s, except those of `deleteDeal`. */
@Injectable({ providedIn: 'root' })
export class DealService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);
  readonly #inserted = new Subject<Deal>();

  /** Emits each new deal after it was saved, from any screen. */
  readonly inserted = this.#inserted.asObservable();

  /** Reads all stages of the board, or the next page of the stage that the cursor names. */
  getDeals(
    cursor: string,
    filter: DealBoardFilter | DealBoardSearch | Record<string, QueryValue>,
    cursorPage = 0,
    flag = true,
  ): Observable<Told & { dealsGroup: DealsGroup }> {
    const criteria = Object.entries(filter).map(
      ([name, value]: [string, QueryValue]) => `&${queryPair(name, value ?? 'null')}`,
    );
    const query = `${queryPair('cursor', cursor)}&${queryPair('cursor_page', cursorPage)}${criteria.join('')}`;
    return this.#requests
      .new_get<DealsGroup>(this.#path('/deals'), query, false, flag)
      .pipe(map(({ body: dealsGroup, ...told }) => ({ ...told, dealsGroup })));
  }

  getPropertiesMatch(
    dealId: string,
    profileId: number | string,
    paging: DealCursor = {},
    namespace?: string,
  ): Observable<PropertiesMatchResult> {
    const query = [
      queryPair('cursor', paging.cursor),
      queryPair('cursor_current_page', paging.cursor_current_page || ''),
      queryPair('profile_id', profileId),
    ];
    if (namespace) query.push(queryPair('namespace', namespace));
    return this.#get(`/deal/${encodeURIComponent(dealId)}/properties-match`, query.join('&'));
  }

  /** Finds deals whose contacts may want this property. */
  getDealsMatch(
    propertyId: string,
    interest: 'buy' | 'rent',
    cursor = '',
    namespace?: string,
    /** The network's database, for a property of a partner. */
    property_database?: string,
  ): Observable<DealsMatchResult> {
    return this.#get(
      '/deals/matching',
      toQueryText({
        property_id: propertyId,
        interest,
        cursor,
        ...(namespace && { namespace }),
        ...(property_database && { property_database }),
      }),
    );
  }

  /** Returns an HTML page for `device: "mobile"`, else a PDF file. */
  getCommissionReportFile(request: CommissionReportRequest): Observable<{ body: string } | Blob> {
    const body = JSON.stringify(request);
    if (request.device === 'mobile')
      return this.#requests.new_post<{ body: string }>(this.#path('/reports/landlord/account/onlending'), body);
    return this.#requests
      .new_postGetFile(this.#path('/reports/commission/onlending'), body)
      .pipe(map((content) => new Blob([content], { type: 'application/pdf' })));
  }

  paramsFilter(profile: DealProfileFilter): string {
    return paramsFilter(profile);
  }

  /** Finds a deal by its key, or by its code, such as "VND-12". */
  getDeal(id: string, database = ''): Observable<Told & { deal: DealDetails }> {
    const query = database ? queryPair('database', database) : '';
    return this.#requests
      .new_get<DealDetails>(this.#one(id), query)
      .pipe(map(({ body: deal, ...told }) => ({ ...told, deal })));
  }

  insertDeal(deal: Partial<Deal>): Observable<Deal> {
    return this.#requests
      .new_record<Deal>(this.#path('/deals'), JSON.stringify({ deal }), 'db_key')
      .pipe(tap((made) => this.#inserted.next(made)));
  }

  /** Changes only the given fields. To move a deal to another stage, send only its key and the stage. */
  updateDeal(deal: Partial<Deal>): Observable<'deal_updated'> {
    return this.#requests
      .new_post(this.#one(deal.db_id || deal.db_key || ''), JSON.stringify({ deal }))
      .pipe(map(() => 'deal_updated' as const));
  }

  /** Errors are translation keys. */
  deleteDeal(dealId: string): Observable<unknown> {
    return this.#requests
      .new_delete(this.#one(dealId))
      .pipe(
        catchError(({ message }: RequestError) =>
          throwError(() =>
            messageContains(message, commonRefusals.notPermitted)
              ? 'deal_delete_error_permission'
              : 'deal_delete_error',
          ),
        ),
      );
  }

  searchDeals(query: DealQuery, paging: DealCursor = {}): Observable<FoundDeals> {
    const { cursor, cursor_current_page } = paging;
    return this.#get('/deals/search', toQueryText({ ...query, ...(cursor && { cursor, cursor_current_page }) }));
  }

  /** The deals that were won last. */
  getDealsDone(): Observable<Deal[]> {
    return this.#get('/deals/done');
  }

  /** The shares of the deals in progress by stage: the user's own deals, or all. */
  getStagesSummary(pipelineGroupId: number | string, everybody = false): Observable<PipelineStageSummary[]> {
    return this.#get(
      '/deals/stages-summary',
      toQueryText({ pipeline_group_id: pipelineGroupId, all_users: everybody }),
    );
  }

  /** The saved filters of a group, and the fields for new ones. */
  getDealFilters(
    pipelineGroupId: number | string,
  ): Observable<{ filters: DealFilter[]; fields: DealFilterFieldOption[] }> {
    return this.#get('/deal-filters', toQueryText({ pipeline_group_id: pipelineGroupId }));
  }

  createDealFilter(filter: DealFilter): Observable<unknown> {
    return this.#requests.new_post(this.#path('/deal-filters'), JSON.stringify({ deal_filter: filter }));
  }

  /** Changes the given fields. Returns the filter's key. */
  updateDealFilter(filter: Partial<DealFilter>): Observable<number> {
    return this.#requests
      .new_post<{ db_id: number }>(this.#path(`/deal-filter/${filter.db_id}`), JSON.stringify({ deal_filter: filter }))
      .pipe(map((reply) => reply.db_id));
  }

  deleteDealFilter(filterId: number | string): Observable<unknown> {
    return this.#requests.new_delete(this.#path(`/deal-filter/${encodeURIComponent(filterId)}`));
  }

  #get<T>(path: string, query = ''): Observable<T> {
    return this.#requests.read<T>(this.#path(path), query);
  }

  #one(id: string): string {
    return this.#path(`/deal/${encodeURIComponent(id)}`);
  }

  #path(rest: string): string {
    return this.#api.apiUrl() + rest;
  }
}
