import { DestroyRef, inject, signal } from '@angular/core';
import { type Observable, race, Subject, Subscription, switchMap, take, timer } from 'rxjs';

export interface Question<T> {
  ask: () => Observable<T>;
  take: (answer: T) => void;
  fail?: (error: unknown) => void;
  /** Debounce in milliseconds. */
  pause?: number;
}

/**
 * Asks the server while the user types or chooses. A new question cancels the one before. For answers that are only
 * displayed, use `Reading`. Create it in an injection context.
 */
export class LatestAnswer {
  readonly #pending = signal(false);
  /** True from the question, including its debounce, until the answer. */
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
    // A synchronous answer can start the next question while `subscribe` is still running.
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

  /** Skips the debounce, and resolves when no question is open. */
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
