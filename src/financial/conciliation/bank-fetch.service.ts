import { Injectable, signal } from '@angular/core';
import { readChoice, textChoice, writeChoice } from '#core/choices/local-choices';

const gettingMoreTransactions = textChoice('gettingMoreTransactions', 'run');
const stored = (): boolean => readChoice(gettingMoreTransactions) === 'true';

/** Whether the server is reading from a bank, for this window or another one. */
@Injectable({ providedIn: 'root' })
export class BankFetch {
  readonly #running = signal(stored());
  readonly running = this.#running.asReadonly();

  constructor() {
    addEventListener('storage', () => this.#running.set(stored()));
  }

  set(running: boolean): void {
    writeChoice(gettingMoreTransactions, String(running));
    this.#running.set(running);
  }
}
