import { inject, Injectable } from '@angular/core';
import { catchError, type Observable, throwError } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { queryPair } from '#core/requests/query-text';
import { failWith, type RequestError } from '#core/requests/request-error';
import { RequestService } from '#core/requests/request.service';
import type { Revision, RevisionRestoreResult, Revisions } from './revision';

/** Why a state can't come back, where trying again wouldn't help. */
const REFUSALS: Readonly<Record<string, string>> = {
  'it is necessary to restore contact first.': 'revision_deal_restore_error',
  'Property not available': 'revision_home_taken',
  'Property unavailable in this date': 'revision_home_taken',
  'Phone belongs to another contact': 'revision_phone_taken',
  'Email belongs to another contact': 'revision_phone_taken',
  'Beneficiary bank account is required': 'revision_account_gone',
};

/** The states that the agency's records once had. */
@Injectable({ providedIn: 'root' })
export class RevisionService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  /** The query is that of `toRevisionQuery`. */
  getRevisions(type: string, query: string, cursor: string): Observable<Revisions> {
    const pairs = [query, cursor && queryPair('cursor', cursor)].filter(Boolean).join('&');
    return this.#requests.read<Revisions>(this.#place(type), pairs).pipe(failWith('revisions_get_error'));
  }

  getRevision(type: string, key: string): Observable<Revision> {
    return this.#requests.read<Revision>(this.#place(type, key)).pipe(failWith('revision_get_error'));
  }

  restoreRevision(type: string, key: string): Observable<RevisionRestoreResult> {
    return this.#requests
      .new_post<RevisionRestoreResult>(this.#place(type, key), '{}')
      .pipe(catchError(({ message }: RequestError) => throwError(() => REFUSALS[message] ?? 'revision_restore_error')));
  }

  #place(...parts: string[]): string {
    return [`${this.#api.apiUrl()}/revision`, ...parts.map(encodeURIComponent)].join('/');
  }
}
