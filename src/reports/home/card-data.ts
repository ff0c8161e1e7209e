import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, fromEvent, merge, type Observable, timeInterval } from 'rxjs';
import { Screen } from '#core/navigation/screen';
import { Reading } from '#core/requests/reading';

export interface CardData<T = unknown> {
  /** The last answer stays while the next one is on its way; nothing after a failure. */
  value: () => T | undefined;
  loading: () => boolean;
  failed: () => boolean;
  reload: () => unknown;
}

/** After so long in another window, the figures are read again. */
const AWAY = 600_000;

/** The user is back: from a page where figures may have changed, or after a while elsewhere, such as a night. */
export function backAtHome(): Observable<unknown> {
  const returned = fromEvent(document, 'visibilitychange').pipe(
    timeInterval(),
    filter(({ interval }) => !document.hidden && interval > AWAY),
  );
  return merge(inject(Screen).shownAgain, returned).pipe(takeUntilDestroyed());
}

/** What a card reads, and reads again when the user is back. Leaving home ends it. */
export function cardData<T, Question = true>(
  read: (question: Question) => Observable<T>,
  question?: () => Question,
): CardData<T> {
  const answer = new Reading(read, question, true);
  const failed = (): boolean => !!answer.failure();
  merge(backAtHome(), fromEvent(window, 'online').pipe(filter(failed)))
    .pipe(takeUntilDestroyed())
    .subscribe(() => void answer.again());
  return { value: answer.value, loading: answer.loading, failed, reload: () => answer.again() };
}
