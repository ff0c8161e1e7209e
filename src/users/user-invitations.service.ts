import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';

/** Sends or withdraws pending invitations. */
@Injectable({ providedIn: 'root' })
export class UserInvitationsService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  resend(uid: string): Observable<unknown> {
    return this.#requests.new_post(`${this.#api.apiUrl()}/user/${encodeURIComponent(uid)}/invite`, '{}');
  }

  /** Withdraws the invitation. Users who have accepted theirs can only be deactivated. */
  remove(uid: string): Observable<unknown> {
    return this.#requests.new_delete(`${this.#api.apiUrl()}/user/${encodeURIComponent(uid)}`);
  }
}
