import { type MonoTypeOperatorFunction, throwError, timeout } from 'rxjs';
import { RequestError } from '#core/requests/request-error';

const PATIENCE = 15_000;

/**
 * For reads that the device can answer as well. With a weak signal, a phone may wait for minutes before a request
 * fails.
 */
export function answerInTime<T>(): MonoTypeOperatorFunction<T> {
  return timeout({ first: PATIENCE, with: () => throwError(() => new RequestError(0, 'no_reply')) });
}
