import { DestroyRef, inject, signal } from '@angular/core';
import type { Observable, Subscription } from 'rxjs';
import { NoticeService } from '#core/notices/notice.service';

/**
 * What a segment shows of the server. It reads at once; what it has stays in sight while it reads again, and also
 * when that fails. To be made in a constructor.
 */
export class KeptReading<T> {
  readonly value = signal<T | undefined>(undefined);
  /** A translation key while the last read has failed. */
  readonly failure = signal('');

  readonly #notices = inject(NoticeService);
  readonly #read: () => Observable<T>;
  readonly #failureKey: string;
  #reading?: Subscription;

  constructor(read: () => Observable<T>, failureKey: string) {
    this.#read = read;
    this.#failureKey = failureKey;
    inject(DestroyRef).onDestroy(() => this.stop());
    this.reload();
  }

  reload(): void {
    this.stop();
    this.failure.set('');
    this.#reading = this.#read().subscribe({
      next: (value) => this.value.set(value),
      error: () => {
        this.failure.set(this.#failureKey);
        // With nothing to show, the failure stands in its place.
        if (this.value() !== undefined) this.#notices.error(this.#failureKey);
      },
    });
  }

  /** Drops an answer that is on its way: it may be older than a change. */
  stop(): void {
    this.#reading?.unsubscribe();
  }
}
