/*
 * Reads lists of revisions and single revisions, and restores a record from one, with requests
 * below `/revision`. Errors are turned into message keys, so that callers can show them directly.
 * Reading uses one fixed key per method, while restoring first looks for a known refusal in the
 * server's message.
 */
import { inject, Injectable } from '@angular/core';
import { catchError, type Observable, throwError } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { findRefusal } from '#core/requests/find-refusal';
import { queryPair } from '#core/requests/query-text';
import { failWith, type RequestError } from '#core/requests/request-error';
import { RequestService } from '#core/requests/request.service';
import type { Revision, RevisionRestoreResult, Revisions } from './revision';
import { restoringRefusals } from './server-refusals';

/** Messages for refusals where another try wouldn't help. */
const REFUSALS = {
  contactIsDeleted: 'revision_deal_restore_error',
  homeIsHeld: 'revision_home_taken',
  homeIsHeldThen: 'revision_home_taken',
  phoneTaken: 'revision_phone_taken',
  emailTaken: 'revision_phone_taken',
  payeeWithoutAccount: 'revision_account_gone',
};

/** The earlier states of the agency's records. */
@Injectable({ providedIn: 'root' })
export class RevisionService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  /** Build `query` with `toRevisionQuery`. */
  getRevisions(type: string, query: string, cursor: string): Observable<Revisions> {
    // The cursor is empty for the first page, and `filter(Boolean)` then drops it, so the query
    // has no trailing "&".
    const pairs = [query, cursor && queryPair('cursor', cursor)].filter(Boolean).join('&');
    return this.#requests.read<Revisions>(this.#place(type), pairs).pipe(failWith('revisions_get_error'));
  }

  getRevision(type: string, key: string): Observable<Revision> {
    return this.#requests.read<Revision>(this.#place(type, key)).pipe(failWith('revision_get_error'));
  }

  restoreRevision(type: string, key: string): Observable<RevisionRestoreResult> {
    // A message that matches no known refusal gets the general restore error.
    const why = ({ message }: RequestError): string =>
      findRefusal(message, restoringRefusals, REFUSALS, { exact: true }) ?? 'revision_restore_error';
    // The path already names the type and the revision, so the body is an empty JSON object.
    return this.#requests
      .new_post<RevisionRestoreResult>(this.#place(type, key), '{}')
      .pipe(catchError((error: RequestError) => throwError(() => why(error))));
  }

  #place(...parts: string[]): string {
    // Parts are encoded one by one, so a slash inside a key becomes %2F and doesn't start a new
    // path segment.
    return [`${this.#api.apiUrl()}/revision`, ...parts.map(encodeURIComponent)].join('/');
  }
}
