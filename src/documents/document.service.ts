/*
 * Builds the address and the body of each document request and leaves the sending to
 * `RequestService`. Paths for a single document come from `one`, and `#get` and `#post` put the
 * address of the API before them. Only the list is reworked on its way back; other answers are
 * passed on as they come.
 */
import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { toQueryText } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import {
  type Document,
  type DocumentFee,
  type DocumentList,
  type DocumentListFilter,
  type DocumentSummary,
  fillDocumentSummary,
} from './document';

/** Reads and writes the agency's documents. Errors are those of the requests. */
@Injectable({ providedIn: 'root' })
export class DocumentService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  getDocumentList(filter: DocumentListFilter = {}): Observable<DocumentList> {
    // A missing `documents` becomes an empty list, so callers can loop over it without a check.
    // Each row gets defaults for absent fields and loses its `text_templates`.
    return this.#get<DocumentList>('/documents', toQueryText({ ...filter })).pipe(
      map((list) => ({ ...list, documents: (list.documents ?? []).map(fillDocumentSummary) })),
    );
  }

  getDocument(id: string): Observable<Document> {
    return this.#get(one(id));
  }

  /** The server may change the status. */
  insertDocument(document: Document): Observable<Document> {
    return this.#requests.new_record(`${this.#api.apiUrl()}/documents`, JSON.stringify(document), 'db_id');
  }

  /**
   * The body is the whole object, not just the changed fields, so callers should start from a
   * current copy.
   */
  updateDocument(document: Document | DocumentSummary): Observable<Document> {
    return this.#post(one(document.db_id), document);
  }

  deleteDocument(id: string): Observable<unknown> {
    return this.#requests.new_delete(this.#api.apiUrl() + one(id));
  }

  duplicate({ db_id }: Pick<Document, 'db_id'>): Observable<Document> {
    return this.#post(`${one(db_id)}/duplicate`);
  }

  /** `signerKey` is the signer's key at the signature service. */
  resendMessage(id: string, signerKey: string): Observable<unknown> {
    return this.#post(`${one(id)}/signer/${encodeURIComponent(signerKey)}/resend`);
  }

  /** The first value is the price of a document. */
  getDocumentFee(): Observable<{ fee: DocumentFee; values: { value: number }[] }> {
    return this.#get('/document-fee');
  }

  #get<T>(path: string, query = ''): Observable<T> {
    return this.#requests.read<T>(this.#api.apiUrl() + path, query);
  }

  /**
   * Without a body it sends '{}', for requests that say everything in their path.
   */
  #post<T>(path: string, body: object = {}): Observable<T> {
    return this.#requests.new_post(this.#api.apiUrl() + path, JSON.stringify(body));
  }
}

/**
 * Encoding keeps an id within one segment of the path: 'a/b' becomes '/document/a%2Fb'.
 */
const one = (id: string | null): string => `/document/${encodeURIComponent(id ?? '')}`;
