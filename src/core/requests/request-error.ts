import { HttpErrorResponse } from '@angular/common/http';

/** The failure of every REST operation, in the server's own words. */
export class RequestError extends Error {
  /** The HTTP status; 0 when no reply came. */
  readonly status: number;

  constructor(status: number, message: string) {
    super(message);
    this.status = status;
  }

  static from(error: unknown): RequestError {
    if (error instanceof RequestError) return error;
    if (!(error instanceof HttpErrorResponse))
      return new RequestError(0, error instanceof Error ? error.message : String(error));
    return new RequestError(error.status, messageOf(error.error) ?? String(error.status));
  }
}

function messageOf(reply: unknown): string | undefined {
  const body = typeof reply === 'string' ? parsed(reply) : reply;
  const message = (body as { message?: unknown } | null | undefined)?.message;
  return typeof message === 'string' && message ? message : undefined;
}

function parsed(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined; // an error page of a proxy, say
  }
}

/** Whether a server's message holds the known text; an absent message holds none. */
export function messageContains(message: string | null | undefined, knownText: string): boolean {
  return !!message?.includes(knownText);
}
