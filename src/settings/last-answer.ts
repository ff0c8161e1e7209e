import { catchError, defer, type Observable, tap, throwError } from 'rxjs';
import { type LocalChoice, readChoice, recordChoice, writeChoice } from '#core/choices/local-choices';
import { currentDatabase } from '#core/choices/shared-choices';
import { isUnanswered } from '#core/requests/request-error';

export interface KnownAnswer<T> {
  database: string;
  answer: T;
}

/** Stores the last answer of a list that forms also need without a connection. */
export function answerChoice<T>(key: string): LocalChoice<KnownAnswer<T>> {
  return recordChoice<KnownAnswer<T>>(key, 'user');
}

/** The server's answer or, without a connection, the last one for this agency. */
export function orLastAnswer<T>(request: Observable<T>, choice: LocalChoice<KnownAnswer<T>>): Observable<T> {
  return defer(() => {
    const database = readChoice(currentDatabase) ?? '';
    return request.pipe(
      tap((answer) => {
        try {
          writeChoice(choice, { database, answer });
        } catch {
          // If the device is full, only the copy is missing.
        }
      }),
      catchError((error: unknown) => {
        const known = isUnanswered(error) ? readChoice(choice) : undefined;
        return known?.database === database ? [known.answer] : throwError(() => error);
      }),
    );
  });
}
