import { DestroyRef, inject, signal } from '@angular/core';
import { type Observable, race, Subject, Subscription, switchMap, take, timer } from 'rxjs';

export interface Question<T> {
  ask: () => Observable<T>;
  take: (answer: T) => void;
  fail?: (error: unknown) => void;
  /** Milliseconds without another question before this one leaves. */
  pause?: number;
}

/**
 * Something that the server works out while people type or choose: only the last question counts. What is shown as it
 * was read is a `Reading`. Made where `inject` works.
 */
export class LatestAnswer {
  readonly #pending = signal(false);
  /** From the question, through its pause, to its answer. */
  readonly pending = this.#pending.asReadonly();
  readonly #hurry = new Subject<void>();
  #running = new Subscription();
  #waiting: (() => void)[] = [];

  constructor() {
    inject(DestroyRef).onDestroy(() => this.cancel());
  }

  ask<T>({ ask, take: use, fail, pause = 0 }: Question<T>): void {
    this.#running.unsubscribe();
    const running = (this.#running = new Subscription());
    // An answer that comes at once may lead to the next question before this one's subscription is known.
    const end = (last?: () => void): void => void (running.closed || this.#end(last));
    this.#pending.set(true);
    const answer = pause ? race(timer(pause), this.#hurry).pipe(take(1), switchMap(ask)) : ask();
    running.add(
      answer.subscribe({
        next: (value) => end(() => use(value)),
        error: (error: unknown) => end(() => fail?.(error)),
        complete: () => end(),
      }),
    );
  }

  cancel(): void {
    this.#running.unsubscribe();
    this.#end();
  }

  /** Cuts the pause short, and resolves once nothing is open any more. */
  async settled(): Promise<void> {
    while (this.#pending()) {
      const ended = new Promise<void>((resolve) => this.#waiting.push(resolve));
      this.#hurry.next();
      await ended;
    }
  }

  #end(last?: () => void): void {
    this.#pending.set(false);
    last?.();
    for (const resolve of this.#waiting.splice(0)) resolve();
  }
}
