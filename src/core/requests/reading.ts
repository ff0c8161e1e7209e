import { computed, effect, inject, linkedSignal, signal, untracked } from '@angular/core';
import { type Observable, tap } from 'rxjs';
import { type NoticeOptions, NoticeService } from '#core/notices/notice.service';
import { LatestAnswer } from './latest-answer';

/**
 * An answer of the server that a screen displays. It stays visible while it is read again, and if that fails. It
 * disappears when the question changes. Create it in an injection context.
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

  /** With `holds`, the old answer stays after the question changes, until the new one arrives or fails. */
  constructor(read: (question: Q) => Observable<T>, question = (): Q | undefined => true as Q, holds = false) {
    this.#read = read;
    this.#holds = holds;
    this.#question = computed(question);
    effect(() => {
      const asked = this.#question();
      untracked(() => this.#ask(asked));
    });
  }

  /** Reads again. Resolves when the read has ended or failed. */
  again(): Promise<void> {
    const asked = this.#question();
    if (asked !== undefined) this.#ask(asked);
    return this.#latest.settled();
  }

  /** Ignores a running read, whose answer may be older than a change. */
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

/** A `Reading` whose failures appear as a notice. Also show `failureText` if there is no value yet. */
export class KeptReading<T> extends Reading<T> {
  /** A translation key, or '' if the last read didn't fail. */
  readonly failureText: () => string;

  constructor(read: () => Observable<T>, failureKey: string, notice: NoticeOptions = {}) {
    const notices = inject(NoticeService);
    super(() => read().pipe(tap({ error: () => notices.error(failureKey, notice) })));
    this.failureText = () => (this.failure() ? failureKey : '');
  }
}
