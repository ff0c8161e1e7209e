import { type MonoTypeOperatorFunction, throwError, timeout } from 'rxjs';
import { RequestError } from '#core/requests/request-error';

const PATIENCE = 15_000;

/**
 * For a record that the device has as well. A phone with a weak signal may keep a request for minutes before it says
 * that no reply comes.
 */
export function answerInTime<T>(): MonoTypeOperatorFunction<T> {
  return timeout({ first: PATIENCE, with: () => throwError(() => new RequestError(0, 'no_reply')) });
}
