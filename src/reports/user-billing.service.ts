/*
 * Reads billing figures with a single request and reshapes the answer, so that callers get the
 * rows together with the access level and rules that came with the response.
 */
import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { toQueryText } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import type { AccessLevel } from '#core/user/user-rules';
import type { UserBilling } from './dashboard-answers';

export interface Billings {
  access_level: AccessLevel | undefined;
  /** The oldest month comes first. */
  billings: UserBilling[];
  rules: Record<string, unknown> | undefined;
}

@Injectable({ providedIn: 'root' })
export class UserBillingService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  /** Reads the deals of all users or only the user's own, in one pipeline group or in all. */
  getUserBilling(allUsers: boolean, pipelineGroupId?: number | string | null): Observable<Billings> {
    const group = pipelineGroupId ?? null;
    // Only the parameters that apply are added. A call with false and no group adds none; true and
    // group 0 add both, because only null and undefined mean all groups.
    const query = toQueryText({
      ...(allUsers && { all_users: true }),
      ...(group !== null && { pipeline_group_id: group }),
    });
    return this.#requests
      .new_get<UserBilling[]>(`${this.#api.apiUrl()}/user-billing`, query)
      .pipe(map(({ accessLevel, body, rules }) => ({ access_level: accessLevel, billings: body, rules })));
  }
}
