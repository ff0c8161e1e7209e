import { HttpErrorResponse, type HttpEvent, type HttpHandler, type HttpInterceptor, type HttpRequest } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { catchError, first, from, type Observable, switchMap, throwError } from 'rxjs';
import { readChoice } from '#core/choices/local-choices';
import { currentDatabase } from '#core/choices/shared-choices';
import { Navigation } from '#core/navigation/navigation.service';
import { Identity } from '#platform/identity/identity';
import { addresseeOf } from './public-paths';
import { RequestError } from './request-error';
import { clearLocalSession } from './clear-local-session';

/** The agency that a request is for: the one in use, unless the request names its own. */
const DATABASE = 'X-Current-Database';

/** Gives every request to our own service the user's token and agency, and no request to any other. */
@Injectable()
export class AuthHttpInterceptor implements HttpInterceptor {
  readonly #identity = inject(Identity);
  readonly #navigation = inject(Navigation);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    if (addresseeOf(request.url) !== 'signed-in') return next.handle(request);
    return this.#identity.authState.pipe(
      first(),
      switchMap((user) => {
        if (user) return this.#send(request, next);
        this.#leave();
        return throwError(() => new RequestError(401, 'signed_out'));
      }),
    );
  }

  getToken(renew = false): Promise<string> {
    return this.#identity.idToken(renew);
  }

  #send(request: HttpRequest<unknown>, next: HttpHandler, renewed = false): Observable<HttpEvent<unknown>> {
    return from(this.getToken(renewed)).pipe(
      switchMap((token) =>
        next.handle(request.clone({ setHeaders: { Authorization: token, [DATABASE]: request.headers.get(DATABASE) ?? readChoice(currentDatabase) ?? '' } })),
      ),
      // The server has done nothing yet when it refuses a token, so a renewed one may ask again.
      catchError((error: unknown) =>
        !renewed && error instanceof HttpErrorResponse && error.status === 401 ? this.#send(request, next, true) : throwError(() => error),
      ),
    );
  }

  /** Nobody is signed in: back to the sign-in page, unless a shared report is open. */
  #leave(): void {
    const parts = location.hash.split('/');
    if (parts.length === 4 && parts[1] === 'reports') return;
    clearLocalSession();
    void this.#navigation.setRoot('login');
  }
}
