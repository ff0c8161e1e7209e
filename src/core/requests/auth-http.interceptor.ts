import {
  HttpErrorResponse,
  type HttpEvent,
  type HttpHandler,
  type HttpInterceptor,
  type HttpRequest,
} from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import {
  catchError,
  EMPTY,
  EmptyError,
  first,
  from,
  type Observable,
  switchMap,
  takeWhile,
  tap,
  throwError,
} from 'rxjs';
import { Navigation } from '#core/navigation/navigation.service';
import { Identity } from '#platform/identity/identity';
import { addresseeOf } from './public-paths';
import { RequestError } from './request-error';
import { clearLocalSession } from './clear-local-session';
import { agencyForRequests, inSameAgency, isKept, isOutOfSession } from './keep-agency';

/** Names the agency of a request. The interceptor adds the current one unless the caller has set the header. */
const DATABASE = 'X-Current-Database';

/** Adds the user's token and agency to requests to our own service, and to no others. */
@Injectable()
export class AuthHttpInterceptor implements HttpInterceptor {
  readonly #identity = inject(Identity);
  readonly #navigation = inject(Navigation);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    if (addresseeOf(request.url) !== 'signed-in') return next.handle(request);
    return this.#identity.authState.pipe(
      first(),
      switchMap((user) => {
        if (user && !isOutOfSession()) return this.#sendFor(user.uid, request, next);
        if (!user) this.#leave();
        return throwError(signedOut);
      }),
    );
  }

  getToken(renew = false): Promise<string> {
    return this.#identity.idToken(renew);
  }

  /**
   * The agency is fixed when the request starts. If the user changes the agency before the reply to a read arrives, the
   * read completes without a value.
   */
  #sendFor(uid: string, request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    const database = agencyForRequests();
    const named = request.headers.has(DATABASE);
    const answer = this.#send(uid, named ? request : request.clone({ setHeaders: { [DATABASE]: database } }), next);
    if (isKept()) return answer.pipe(inSameAgency);
    if (named || request.method !== 'GET') return answer;
    const wanted = (): boolean => this.#identity.currentUser?.uid === uid && agencyForRequests() === database;
    return answer.pipe(
      catchError((error: unknown) => (wanted() ? throwError(() => error) : EMPTY)),
      takeWhile(wanted),
      tap({ complete: () => wanted() || ignoreEmptyErrors() }),
    );
  }

  #send(uid: string, request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    return from(this.getToken()).pipe(
      switchMap((token) =>
        // Another user may have signed in while the token was renewed.
        this.#identity.currentUser?.uid === uid
          ? next.handle(request.clone({ setHeaders: { Authorization: token } }))
          : throwError(signedOut),
      ),
      // The server has refused the token. Get a new one for the next request.
      tap({
        error: (error: unknown) => {
          if (error instanceof HttpErrorResponse && error.status === 401)
            void this.getToken(true).catch(() => undefined);
        },
      }),
    );
  }

  /** Opens the sign-in page, unless a shared report is open, which needs no user. */
  #leave(): void {
    const parts = location.hash.split('/');
    if (parts.length === 4 && parts[1] === 'reports') return;
    clearLocalSession();
    // Don't open the page again: the user may have started to type.
    if (this.#navigation.headedFor !== 'login') void this.#navigation.setRoot('login');
  }
}

const signedOut = (): RequestError => new RequestError(401, 'signed_out');

/**
 * `firstValueFrom` rejects with an `EmptyError` when such a read completes without a value. Don't report that as an
 * uncaught error.
 */
function ignoreEmptyErrors(): void {
  const ended = (event: PromiseRejectionEvent): void => {
    if (event.reason instanceof EmptyError) event.preventDefault();
  };
  globalThis.addEventListener('unhandledrejection', ended);
  setTimeout(() => globalThis.removeEventListener?.('unhandledrejection', ended), 1000);
}
