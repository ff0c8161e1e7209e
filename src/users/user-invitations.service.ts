import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';

/** What becomes of people who were invited and haven't come yet. */
@Injectable({ providedIn: 'root' })
export class UserInvitationsService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  resend(uid: string): Observable<unknown> {
    return this.#requests.new_post(`${this.#api.apiUrl()}/user/${encodeURIComponent(uid)}/invite`, '{}');
  }

  /** Takes the invitation back. Whoever has accepted one can only be inactivated. */
  remove(uid: string): Observable<unknown> {
    return this.#requests.new_delete(`${this.#api.apiUrl()}/user/${encodeURIComponent(uid)}`);
  }
}
