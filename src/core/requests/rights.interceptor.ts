/*
 * Passes requests on unchanged and, where the address counts as 'signed-in', hands the rules in
 * the reply's header to the permission store. The store gives out a callback for the request
 * before it is sent, and a response or an HTTP error later calls it, if the header holds a full
 * set of rules.
 */
import {
  HttpErrorResponse,
  type HttpEvent,
  type HttpHandler,
  type HttpHeaders,
  type HttpInterceptor,
  type HttpRequest,
  HttpResponse,
} from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { type Observable, tap } from 'rxjs';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import type { UserRules } from '#core/user/user-rules';
import { addresseeOf } from './public-paths';

/** Reads the user's rules from every reply, including errors, so that open windows notice changes. */
@Injectable()
export class RightsInterceptor implements HttpInterceptor {
  readonly #permissions = inject(PermissionStoreService);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    if (addresseeOf(request.url) !== 'signed-in') return next.handle(request);
    const learn = this.#permissions.awaitRules(request.headers.get('X-Current-Database'));
    const read = (headers: HttpHeaders): void => {
      const rules = wholeRules(headers.get('x-user-rules'));
      if (rules) learn(rules);
    };
    return next.handle(request).pipe(
      tap({
        // Progress events have no headers, so only the complete response is read.
        next: (event) => event instanceof HttpResponse && read(event.headers),
        error: (error: unknown) => error instanceof HttpErrorResponse && read(error.headers),
      }),
    );
  }
}

/** Some replies contain only the rules of their area. Those have no `admin`. */
function wholeRules(text: string | null): UserRules | undefined {
  // Spares parsing partial rules. The type check below is still needed, because the word may also
  // occur deeper in the JSON.
  if (!text?.includes('"admin"')) return undefined;
  try {
    const rules = JSON.parse(text) as UserRules;
    return typeof rules.admin === 'boolean' ? rules : undefined;
  } catch {
    // An exception would pass through `tap` and turn a good reply into a failed request.
    return undefined;
  }
}
