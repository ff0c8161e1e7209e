import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, fromEvent, interval, merge, type Observable, share, tap, timeInterval } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import { Screen } from '#core/navigation/screen';
import { Reading } from '#core/requests/reading';

export interface CardData<T = unknown> {
  /** The last answer stays while the next one is on its way; nothing after a failure. */
  value: () => T | undefined;
  loading: () => boolean;
  failed: () => boolean;
  reload: () => unknown;
}

/** After so long out of sight, the figures are read again. */
const AWAY = 600_000;

/** While home is looked at: every minute, and when the window comes back into sight. */
export const clockMoves = merge(interval(60_000), fromEvent(document, 'visibilitychange')).pipe(
  filter(() => !document.hidden),
  share(),
);

/**
 * The user is back, from a page where figures may have changed or after a while elsewhere, or a new day has begun:
 * home may stay open for weeks.
 */
export function backAtHome(): Observable<unknown> {
  const dates = inject(Dates);
  let day = dates.today();
  const returned = clockMoves.pipe(
    timeInterval(),
    filter(({ interval: away }) => away > AWAY || dates.today() !== day),
  );
  return merge(inject(Screen).shownAgain, returned).pipe(
    tap(() => (day = dates.today())),
    takeUntilDestroyed(),
  );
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
