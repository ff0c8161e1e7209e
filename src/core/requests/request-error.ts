import { HttpErrorResponse } from '@angular/common/http';
import { catchError, type Observable, throwError } from 'rxjs';

/** The failure of every REST operation, in the server's own words. */
export class RequestError extends Error {
  /** The HTTP status; 0 when no reply came. */
  readonly status: number;
  /** The public page of a property that the user may not read. */
  url_share?: string;
  /** Where the server answers with lists of texts by field, the first of them. */
  declare firstFieldError?: string;
  /** What the reply says besides its message. */
  declare details?: Record<string, unknown>;

  constructor(status: number, message: string) {
    super(message);
    this.status = status;
  }

  static from(error: unknown): RequestError {
    if (error instanceof RequestError) return error;
    if (!(error instanceof HttpErrorResponse))
      return new RequestError(0, error instanceof Error ? error.message : String(error));
    const { message, ...details } = bodyOf(error.error);
    const refused = new RequestError(error.status, (typeof message === 'string' && message) || String(error.status));
    if (Object.keys(details).length) refused.details = details;
    const [texts] = Object.values(message ?? {}) as unknown[];
    if (Array.isArray(texts) && typeof texts[0] === 'string') refused.firstFieldError = texts[0];
    const { url_share } = (message ?? {}) as { url_share?: unknown };
    return typeof url_share === 'string' ? Object.assign(refused, { url_share }) : refused;
  }
}

function bodyOf(reply: unknown): Record<string, unknown> {
  const body = typeof reply === 'string' ? parsed(reply) : reply;
  return body !== null && typeof body === 'object' ? (body as Record<string, unknown>) : {};
}

function parsed(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined; // an error page of a proxy, say
  }
}

/** The key that tells of a failure; of a full device whatever failed, since there the person can do something. */
export function failureKey(error: unknown, key: string): string {
  return (error as Error | undefined)?.name === 'QuotaExceededError' ? 'device_full' : key;
}

/** Whatever goes wrong is told by this translation key. */
export function failWith(key: string): <T>(source: Observable<T>) => Observable<T> {
  return catchError((error: unknown) => throwError(() => failureKey(error, key)));
}

/** Whether a server's message holds the known text; an absent message holds none. */
export function messageContains(message: string | null | undefined, knownText: string): boolean {
  return !!message?.includes(knownText);
}
