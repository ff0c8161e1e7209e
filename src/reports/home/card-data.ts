import { computed, inject, linkedSignal } from '@angular/core';
import { rxResource, takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, fromEvent, merge, type Observable, timeInterval } from 'rxjs';
import { Screen } from '#core/navigation/screen';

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

/**
 * What a card reads. A new question ends the one before, so the last choice wins; leaving home
 * ends it too.
 */
export function cardData<T, Question = null>(
  read: (question: Question) => Observable<T>,
  question: () => Question = () => null as Question,
): CardData<T> {
  const answer = rxResource({ params: question, stream: ({ params }) => read(params) });
  const failed = computed(() => answer.status() === 'error');
  const value = linkedSignal<{ fresh: T | undefined; waiting: boolean }, T | undefined>({
    source: () => ({ fresh: answer.hasValue() ? (answer.value() as T) : undefined, waiting: answer.isLoading() }),
    computation: ({ fresh, waiting }, before) => (waiting ? before?.value : fresh),
  });
  merge(backAtHome(), fromEvent(window, 'online').pipe(filter(failed)))
    .pipe(takeUntilDestroyed())
    .subscribe(() => answer.reload());
  return { value, loading: answer.isLoading, failed, reload: () => answer.reload() };
}
