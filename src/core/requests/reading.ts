import { computed, effect, inject, linkedSignal, signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { catchError, EMPTY, type Observable, Subject, switchMap, tap } from 'rxjs';
import { NoticeService } from '#core/notices/notice.service';

/**
 * One answer of the server that others may outdate at any time. What was read stays on the screen while it is read
 * again, and when that fails; it goes as soon as the question is another. Made where `inject` works.
 */
export class Reading<T, Q = true> {
  readonly #question: () => Q | undefined;
  readonly #asked = new Subject<Q | undefined>();
  readonly #failure = signal<{ status?: number } | undefined>(undefined);
  #waiting: (() => void)[] = [];

  readonly value = linkedSignal<Q | undefined, T | undefined>({
    source: () => this.#question(),
    computation: () => undefined,
  });
  readonly failure = this.#failure.asReadonly();

  constructor(read: (question: Q) => Observable<T>, question = (): Q | undefined => true as Q) {
    this.#question = computed(question);
    this.#asked
      .pipe(
        switchMap((asked) => {
          this.#failure.set(undefined);
          if (asked === undefined) return EMPTY;
          return read(asked).pipe(
            tap((value) => this.value.set(value)),
            catchError((error: object | undefined) => {
              this.#failure.set(error ?? {});
              return EMPTY;
            }),
            tap({ complete: () => this.#waiting.splice(0).forEach((resolve) => resolve()) }),
          );
        }),
        takeUntilDestroyed(),
      )
      .subscribe();
    effect(() => {
      const asked = this.#question();
      untracked(() => this.#asked.next(asked));
    });
  }

  /** Resolves when the latest read has ended, well or not. */
  again(): Promise<void> {
    const asked = this.#question();
    if (asked === undefined) return Promise.resolve();
    return new Promise((resolve) => {
      this.#waiting.push(resolve);
      this.#asked.next(asked);
    });
  }

  /** Drops an answer that is on its way: it may be older than a change. */
  stop(): void {
    this.#asked.next(undefined);
  }
}

/** A reading that words its failures: in the place of the answer while there is none, else as a notice. */
export class KeptReading<T> extends Reading<T> {
  /** A translation key while the last read has failed. */
  readonly failureText: () => string;

  constructor(read: () => Observable<T>, failureKey: string) {
    const notices = inject(NoticeService);
    super(() => read().pipe(tap({ error: () => this.value() !== undefined && notices.error(failureKey) })));
    this.failureText = () => (this.failure() ? failureKey : '');
  }
}
