import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import type { Day } from '#core/dates/day';
import { ApiUrlService } from '#core/requests/api-url.service';
import { toQueryText } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import {
  fillNotaFiscal,
  type NotaFiscal,
  type NotaFiscalRow,
  notaFiscalRow,
  type NotaFiscalStatus,
} from './nota-fiscal';

export interface NotaFiscalFilter {
  start_at?: Day;
  end_at?: Day;
  status?: NotaFiscalStatus;
  contact_id?: string;
  contact_type?: string;
  /** `next_page` of the last answer. */
  page?: string;
}

export interface NotaFiscalList {
  notas_fiscais: NotaFiscalRow[];
  /** Empty on the last page. */
  next_page: string;
  /** Over all pages. `total` is the sum of the accepted ones. */
  count: number;
  total: number;
}

/** The agency's notas fiscais (service invoices). Methods fail with the server's own message. */
@Injectable({ providedIn: 'root' })
export class NotaFiscalService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  getList(filter: NotaFiscalFilter = {}): Observable<NotaFiscalList> {
    return this.#requests
      .read<NotaFiscalList>(`${this.#api.apiUrl()}/notas-fiscais`, toQueryText({ ...filter }))
      .pipe(map((list) => ({ ...list, notas_fiscais: (list.notas_fiscais ?? []).map(notaFiscalRow) })));
  }

  getByUrlSafe(key: string): Observable<NotaFiscal> {
    return this.#requests.read<Partial<NotaFiscal>>(this.#one(key)).pipe(map(fillNotaFiscal));
  }

  /** Issues a nota fiscal, or stores it as a draft. */
  create(notaFiscal: NotaFiscal, draft = false): Observable<NotaFiscal> {
    return this.#requests.new_post(`${this.#api.apiUrl()}/notas-fiscais`, JSON.stringify({ ...notaFiscal, draft }));
  }

  /** Changes and issues a draft or denied nota fiscal. */
  update(notaFiscal: NotaFiscal, draft = false): Observable<NotaFiscal> {
    return this.#requests.new_post(this.#one(notaFiscal.db_key ?? ''), JSON.stringify({ ...notaFiscal, draft }));
  }

  sendEmail(key: string): Observable<true> {
    return this.#requests.new_post(`${this.#one(key)}/send-email`, '{}').pipe(map(() => true as const));
  }

  cancel(key: string): Observable<NotaFiscal> {
    return this.#requests.new_post(`${this.#one(key)}/cancel`, '{}');
  }

  /** Only a nota fiscal that was never accepted can be deleted. */
  delete(key: string): Observable<true> {
    return this.#requests.new_delete(this.#one(key)).pipe(map(() => true as const));
  }

  #one(key: string): string {
    return `${this.#api.apiUrl()}/nota-fiscal/${encodeURIComponent(key)}`;
  }
}
