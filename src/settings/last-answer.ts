import { catchError, defer, type Observable, tap, throwError } from 'rxjs';
import { type LocalChoice, readChoice, recordChoice, writeChoice } from '#core/choices/local-choices';
import { currentDatabase } from '#core/choices/shared-choices';
import { isUnanswered } from '#core/requests/request-error';

/** The stored answer of one of the user's agencies. */
export type AnswerChoice<T> = (database: string) => LocalChoice<T>;

/** Stores the last answer of a list that forms also need without a connection. */
export const answerChoice =
  <T>(key: string): AnswerChoice<T> =>
  (database) =>
    recordChoice<T>(`${key}:${database}`, 'user');

/** The server's answer or, without a connection, the last one for this agency. */
export function orLastAnswer<T>(request: Observable<T>, choiceIn: AnswerChoice<T>): Observable<T> {
  return defer(() => {
    const choice = choiceIn(readChoice(currentDatabase) ?? '');
    return request.pipe(
      tap((answer) => {
        try {
          writeChoice(choice, answer);
        } catch {
          // If the device is full, only the copy is missing.
        }
      }),
      catchError((error: unknown) => {
        const known = isUnanswered(error) ? readChoice(choice) : undefined;
        return known === undefined ? throwError(() => error) : [known];
      }),
    );
  });
}
