import { computed, inject, linkedSignal } from '@angular/core';
import { rxResource, takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, fromEvent, merge, type Observable } from 'rxjs';
import { Screen } from '#core/navigation/screen';

export interface CardData<T = unknown> {
  /** The last answer stays while the next one is on its way; nothing after a failure. */
  value: () => T | undefined;
  loading: () => boolean;
  failed: () => boolean;
  reload: () => unknown;
}

/**
 * What a card reads. A new question ends the one before, so the last choice wins, and so does leaving
 * home. It is read again when the user comes back from a page where the figures may have changed.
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
  merge(inject(Screen).shownAgain, fromEvent(window, 'online').pipe(filter(failed)))
    .pipe(takeUntilDestroyed())
    .subscribe(() => answer.reload());
  return { value, loading: answer.isLoading, failed, reload: () => answer.reload() };
}
