/*
 * Posts the edits of a profile, with an optional new password, as one request to the user's own
 * address.
 */
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';
import type { UserProfile } from '#core/user/user-profile';
import type { PasswordChange } from './password-change';

@Injectable({ providedIn: 'root' })
export class UserProfilesService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  /** Saves the changes and the password together, or neither. Returns the whole profile. */
  save(uid: string, user: Partial<UserProfile>, user_password?: PasswordChange): Observable<UserProfile> {
    // Encoding keeps a uid with a slash or question mark within one path segment.
    const address = `${this.#api.apiUrl()}/user/${encodeURIComponent(uid)}`;
    // `JSON.stringify` leaves out an undefined `user_password`, so the body then holds only
    // `user`.
    return this.#requests.new_post(address, JSON.stringify({ user, user_password }));
  }
}
