import { HttpClient, type HttpResponse } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { catchError, map, type Observable, of, throwError } from 'rxjs';
import type { AccessLevel } from '#core/user/user-rules';
import type { ApiResponse } from './api-response';
import { withoutFileHost } from '#platform/files/file-addresses';
import { FormWrites } from './form-writes.service';
import { parseReply } from './parse-reply';
import { RequestError } from './request-error';

const JSON_BODY = { 'content-type': 'application/json' };

/** Sends requests to the REST service. Each emits one value and completes, or fails with a `RequestError`. */
@Injectable({ providedIn: 'root' })
export class RequestService {
  readonly #http = inject(HttpClient);
  readonly #writes = inject(FormWrites);

  /**
   * Reads from the server. The query may be empty or start with "&". The two options, also of `new_post`, have no
   * effect: older callers pass them on.
   */
  new_get<T = unknown>(
    address: string,
    query = '',
    _option = false,
    _handleErrors = false,
  ): Observable<ApiResponse<T>> {
    return this.#http.get(withQuery(address, query), { observe: 'response', responseType: 'text' }).pipe(
      map((reply) => {
        const answer = readReply<T>(reply);
        this.#writes.learnSupport(address, reply.headers);
        return answer;
      }),
      catchError(fail),
    );
  }

  /** Only the body of `new_get`. */
  read<T>(address: string, query = ''): Observable<T> {
    return this.new_get<T>(address, query).pipe(map(({ body }) => body));
  }

  /** Creates, updates or starts an action. The body is JSON text. */
  new_post<T = unknown>(address: string, body: string, _option = false, _handleErrors = false): Observable<T> {
    return this.#post(address, body, { headers: JSON_BODY });
  }

  /**
   * Creates a record whose key the caller needs: `key` is its name in the reply. Fails if the reply lacks it, because
   * then the services may not have stored the record.
   */
  new_record<T>(address: string, body: string, key: keyof T & string): Observable<T> {
    return this.#post(address, body, { headers: JSON_BODY, key });
  }

  /**
   * Succeeds if another user has already deleted the record. By default this doesn't hold for requests with a query,
   * which may delete more than one record, such as a series. Set `isDoneWhenGone` if your query only identifies the
   * record, or if a missing record may have got another key. `body` is JSON text; few services expect one.
   */
  new_delete<T = unknown>(address: string, query = '', isDoneWhenGone = !query, body?: string): Observable<T> {
    const options = body ? { body, headers: JSON_BODY } : {};
    return this.#http.delete(withQuery(address, query), { ...options, responseType: 'text' }).pipe(
      map((text) => parseReply<T>(text)),
      catchError((error: unknown) => (isDoneWhenGone && isGone(error) ? of({} as T) : fail(error))),
    );
  }

  /** With `key`, it fails like `new_record`. */
  new_postForm<T = unknown>(address: string, form: FormData, key?: keyof T & string): Observable<T> {
    return this.#post(address, form, { key });
  }

  new_getFile(address: string): Observable<ArrayBuffer> {
    return this.#http.get(address, { responseType: 'arraybuffer' }).pipe(catchError(fail));
  }

  new_postGetFile(address: string, body: string): Observable<ArrayBuffer> {
    const sent = withoutFileHost(body);
    return this.#http.post(address, sent, { headers: JSON_BODY, responseType: 'arraybuffer' }).pipe(catchError(fail));
  }

  /** Doesn't wait for the reply, and ignores failures. */
  post_async(address: string, body: string): void {
    this.new_post(address, body).subscribe({ error: () => undefined });
  }

  #post<T>(
    address: string,
    given: string | FormData,
    { headers = {}, key }: { headers?: Record<string, string>; key?: string | undefined },
  ): Observable<T> {
    const body = typeof given === 'string' ? withoutFileHost(given) : given;
    return this.#writes
      .send(address, body, (keys) =>
        this.#http
          .post(address, body, { headers: { ...headers, ...keys }, observe: 'response', responseType: 'text' })
          .pipe(map((reply) => reply.clone({ body: parseReply<T>(reply.body, key) }))),
      )
      .pipe(
        map((reply) => reply.body!),
        catchError(fail),
      );
  }
}

function withQuery(address: string, query: string): string {
  const pairs = query.replace(/^[&?]+/, '');
  if (!pairs) return address;
  return `${address}${address.includes('?') ? '&' : '?'}${pairs}`;
}

function readReply<T>(reply: HttpResponse<string>): ApiResponse<T> {
  const accessLevel = reply.headers.get('x-access-level') as AccessLevel | null;
  const rules = reply.headers.get('x-user-rules');
  return {
    body: parseReply<T>(reply.body),
    ...(accessLevel && { accessLevel }),
    ...(rules && { rules: parseReply<Record<string, unknown>>(rules) }),
  };
}

/** Our services send a message if the record is missing. A 404 without one means that the path doesn't exist. */
function isGone(error: unknown): boolean {
  const { status, message } = RequestError.from(error);
  return status === 404 && message !== '404';
}

function fail(error: unknown): Observable<never> {
  return throwError(() => RequestError.from(error));
}
