/*
 * Asks the server for a permission by posting the body as JSON under the entity's address, and
 * reduces the reply to its `has_permission` value.
 */
import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { ApiUrlService } from './api-url.service';
import { RequestService } from './request.service';

@Injectable({ providedIn: 'root' })
export class CheckPermissionsService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  /** Whether the named user may act on the named record. */
  registerCheckPermissions(body: object, entity: string): Observable<boolean> {
    // An error of the post passes through `map` unchanged, so callers get an error and not
    // `false`.
    return this.#requests
      .new_post<{ has_permission: boolean }>(
        `${this.#api.apiUrl()}/${entity}/check-permissions`,
        JSON.stringify(body),
        false,
        false,
      )
      .pipe(map((reply) => reply.has_permission));
  }
}
