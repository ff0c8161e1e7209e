import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, fromEvent, interval, merge, type Observable, share, tap, timeInterval } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import { Screen } from '#core/navigation/screen';
import { Reading } from '#core/requests/reading';

export interface CardData<T = unknown> {
  /** Keeps the last answer while the next one is read; undefined after a failure. */
  value: () => T | undefined;
  loading: () => boolean;
  failed: () => boolean;
  reload: () => unknown;
}

/** Read the figures again after the window was hidden for this long. */
const AWAY = 600_000;

/** Emits every minute while the window is visible, and when it becomes visible again. */
export const clockMoves = merge(interval(60_000), fromEvent(document, 'visibilitychange')).pipe(
  filter(() => !document.hidden),
  share(),
);

/**
 * Emits when the figures should be read again: the user returns from another page or after a long time, or a new day
 * has begun. Home may stay open for weeks.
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

/** Emits when a new day has begun, for cards that otherwise keep what they have read. */
export function newDay(): Observable<unknown> {
  const dates = inject(Dates);
  let day = dates.today();
  return clockMoves.pipe(
    filter(() => dates.today() !== day),
    tap(() => (day = dates.today())),
    takeUntilDestroyed(),
  );
}

/**
 * Reads a card's data, and reads it again when `outdated` emits, by default when the user returns to home. Leaving home
 * cancels the request. Nothing is read while the question is undefined.
 */
export function cardData<T, Question = true>(
  read: (question: Question) => Observable<T>,
  question?: () => Question | undefined,
  outdated = backAtHome(),
): CardData<T> {
  const answer = new Reading(read, question, true);
  const failed = (): boolean => !!answer.failure();
  merge(outdated, fromEvent(window, 'online').pipe(filter(failed)))
    .pipe(takeUntilDestroyed())
    .subscribe(() => void answer.again());
  return { value: answer.value, loading: answer.loading, failed, reload: () => answer.again() };
}
