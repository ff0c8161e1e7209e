import { inject, Injectable } from '@angular/core';
import { catchError, from, map, type Observable, throwError } from 'rxjs';
import { PlatformService } from '#core/environment/platform.service';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';
import { Identity } from '#platform/identity/identity';

/** Requests of the sign-in screens. They emit only whether they succeeded. */
@Injectable({ providedIn: 'root' })
export class LoginService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);
  readonly #identity = inject(Identity);
  readonly #platform = inject(PlatformService);

  /** Sends the e-mail with which the user sets a new password. */
  forgotPassword(email: string): Observable<true> {
    return from(this.#identity.sendPasswordReset(email)).pipe(succeeded);
  }

  /** Signs in to the REST service. Call it after the identity service has signed the user in. */
  doLogin(email: string, password: string): Observable<true> {
    return this.#requests
      .new_post(`${this.#api.apiUrl()}/login`, JSON.stringify({ email, password, device: this.#platform.name }))
      .pipe(succeeded);
  }
}

function succeeded(answer: Observable<unknown>): Observable<true> {
  return answer.pipe(
    map(() => true as const),
    catchError(() => throwError(() => false)),
  );
}
