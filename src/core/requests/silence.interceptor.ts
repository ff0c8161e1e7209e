import {
  HttpErrorResponse,
  type HttpEvent,
  type HttpHandler,
  type HttpInterceptor,
  type HttpRequest,
} from '@angular/common/http';
import { Injectable } from '@angular/core';
import { type Observable, throwError, timeout } from 'rxjs';

/** In milliseconds. Longer for writes: the services may be at work, and a retry could store a second record. */
const READ_LIMIT = 60_000;
const WRITE_LIMIT = 180_000;
/** In bytes per millisecond. Browsers don't tell how far an upload is, so allow for slow ones. */
const SLOWEST_UPLOAD = 16;

/** Ends requests without a sign of life, like those that lose the connection. */
@Injectable()
export class SilenceInterceptor implements HttpInterceptor {
  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    const limit = request.method === 'GET' ? READ_LIMIT : WRITE_LIMIT;
    const silent = (): Observable<never> => throwError(() => new HttpErrorResponse({ status: 0, url: request.url }));
    // Each part of a long answer starts the time anew.
    return next
      .handle(request.clone({ reportProgress: true }))
      .pipe(timeout({ each: limit + sizeOf(request.body) / SLOWEST_UPLOAD, with: silent }));
  }
}

function sizeOf(body: unknown): number {
  if (typeof body === 'string') return body.length;
  if (body instanceof Blob) return body.size;
  return body instanceof FormData ? [...body.values()].reduce((sum, part) => sum + sizeOf(part), 0) : 0;
}
