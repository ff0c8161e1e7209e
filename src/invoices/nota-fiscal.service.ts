import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import type { Day } from '#core/dates/day';
import { ApiUrlService } from '#core/requests/api-url.service';
import { toQueryText } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import type { NotaFiscal, NotaFiscalStatus } from './nota-fiscal';

export interface NotaFiscalFilter {
  start_at?: Day;
  end_at?: Day;
  status?: NotaFiscalStatus;
  contact_id?: string;
  contact_type?: string;
  /** As the last reply's `next_page` said. */
  page?: string;
}

export interface NotaFiscalList {
  notas_fiscais: NotaFiscal[];
  /** Empty when there are no further pages. */
  next_page: string;
  /** Of all pages, and the sum of those that were accepted. */
  count: number;
  total: number;
}

/** The agency's service invoices. Failures keep the server's own words. */
@Injectable({ providedIn: 'root' })
export class NotaFiscalService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  getList(filter: NotaFiscalFilter = {}): Observable<NotaFiscalList> {
    return this.#requests.read<NotaFiscalList>(`${this.#api.apiUrl()}/notas-fiscais`, toQueryText({ ...filter }));
  }

  getByUrlSafe(key: string): Observable<NotaFiscal> {
    return this.#requests.read<NotaFiscal>(this.#one(key));
  }

  /** Issues a service invoice, or keeps it as a draft for later. */
  create(notaFiscal: NotaFiscal, draft = false): Observable<NotaFiscal> {
    return this.#requests.new_post(`${this.#api.apiUrl()}/notas-fiscais`, JSON.stringify({ ...notaFiscal, draft }));
  }

  /** Changes a draft or a denied one, and issues it. */
  update(notaFiscal: NotaFiscal, draft = false): Observable<NotaFiscal> {
    return this.#requests.new_post(this.#one(notaFiscal.db_key ?? ''), JSON.stringify({ ...notaFiscal, draft }));
  }

  sendEmail(key: string): Observable<true> {
    return this.#requests.new_post(`${this.#one(key)}/send-email`, '{}').pipe(map(() => true as const));
  }

  cancel(key: string): Observable<NotaFiscal> {
    return this.#requests.new_post(`${this.#one(key)}/cancel`, '{}');
  }

  /** Only what was never accepted can go. */
  delete(key: string): Observable<true> {
    return this.#requests.new_delete(this.#one(key)).pipe(map(() => true as const));
  }

  #one(key: string): string {
    return `${this.#api.apiUrl()}/nota-fiscal/${encodeURIComponent(key)}`;
  }
}
