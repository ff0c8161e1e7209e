import { HttpErrorResponse } from '@angular/common/http';
import { catchError, type Observable, throwError } from 'rxjs';

/** The failure of a REST request, with the server's message. */
export class RequestError extends Error {
  /** 0 if there was no reply. */
  readonly status: number;
  /** The public page of a property that the user may not read. */
  url_share?: string;
  /** Some replies have lists of messages by field. This is the first message. */
  declare firstFieldError?: string;
  /** The reply without its message. */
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
    return undefined; // such as an HTML error page of a proxy
  }
}

/** Whether the services gave no answer: there is no connection, or a proxy replied in their place. */
export function isUnanswered(error: unknown): boolean {
  return error instanceof RequestError && [0, 502, 503, 504].includes(error.status);
}

/** The given key, or "device_full" if that was the reason: the user can free space. */
export function failureKey(error: unknown, key: string): string {
  return (error as Error | undefined)?.name === 'QuotaExceededError' ? 'device_full' : key;
}

/** Replaces any error with this translation key. */
export function failWith(key: string): <T>(source: Observable<T>) => Observable<T> {
  return catchError((error: unknown) => throwError(() => failureKey(error, key)));
}

/** False if there is no message. */
export function messageContains(message: string | null | undefined, knownText: string): boolean {
  return !!message?.includes(knownText);
}
