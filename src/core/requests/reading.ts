import { computed, effect, inject, linkedSignal, signal, untracked } from '@angular/core';
import { type Observable, tap } from 'rxjs';
import { NoticeService } from '#core/notices/notice.service';
import { LatestAnswer } from './latest-answer';

/**
 * One answer of the server that others may outdate at any time. What was read stays on the screen while it is read
 * again, and when that fails; it goes as soon as the question is another. Made where `inject` works.
 */
export class Reading<T, Q = true> {
  readonly #read: (question: Q) => Observable<T>;
  readonly #question: () => Q | undefined;
  readonly #holds: boolean;
  readonly #latest = new LatestAnswer();
  readonly #failure = signal<{ status?: number } | undefined>(undefined);

  readonly value = linkedSignal<Q | undefined, T | undefined>({
    source: () => this.#question(),
    computation: (_, before) => (this.#holds ? before?.value : undefined),
  });
  readonly failure = this.#failure.asReadonly();
  readonly loading = this.#latest.pending;

  /** With `holds` the answer to the question before stays until the next one is there, or has failed. */
  constructor(read: (question: Q) => Observable<T>, question = (): Q | undefined => true as Q, holds = false) {
    this.#read = read;
    this.#holds = holds;
    this.#question = computed(question);
    effect(() => {
      const asked = this.#question();
      untracked(() => this.#ask(asked));
    });
  }

  /** Resolves when the latest read has ended, well or not. */
  again(): Promise<void> {
    const asked = this.#question();
    if (asked !== undefined) this.#ask(asked);
    return this.#latest.settled();
  }

  /** Drops an answer that is on its way: it may be older than a change. */
  stop(): void {
    this.#ask(undefined);
  }

  #ask(question: Q | undefined): void {
    this.#failure.set(undefined);
    if (question === undefined) return this.#latest.cancel();
    this.#latest.ask({
      ask: () => this.#read(question),
      take: (value) => this.value.set(value),
      fail: (error) => {
        this.#failure.set((error as object | undefined) ?? {});
        if (this.#holds) this.value.set(undefined);
      },
    });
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
