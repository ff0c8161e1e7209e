/*
 * Reads a page of one user's logs from the server and turns a failure into a translation key.
 */
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { queryPair } from '#core/requests/query-text';
import { failWith } from '#core/requests/request-error';
import { RequestService } from '#core/requests/request.service';
import type { UserLogs } from './user-log';

/** The logs of the users' actions. */
@Injectable({ providedIn: 'root' })
export class UserLogsService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  getUserLogs(userId: string, cursor: string, actionType: string): Observable<UserLogs> {
    // An empty cursor or action type gives an empty string, which the filter drops, so that no
    // stray "&" remains. With the cursor "x&y" and the type "all", the query is
    // "cursor=x%26y&action_type=all".
    const query = [cursor && queryPair('cursor', cursor), actionType && queryPair('action_type', actionType)]
      .filter(Boolean)
      .join('&');
    return this.#requests
      .read<UserLogs>(`${this.#api.apiUrl()}/user-logs/${encodeURIComponent(userId)}`, query)
      .pipe(failWith('user_logs_get_error'));
  }
}
