import { inject, Injectable, signal } from '@angular/core';
import { EMPTY, expand, type Observable, of, type Subscription, switchMap, timer } from 'rxjs';
import { readChoice, textChoice, writeChoice } from '#core/choices/local-choices';
import { agencyForRequests } from '#core/requests/keep-agency';
import { CurrentUserService } from '#core/user/current-user.service';

const gettingMoreTransactions = textChoice('gettingMoreTransactions', 'run');
const stored = (): boolean => readChoice(gettingMoreTransactions) === 'true';

/** Milliseconds between two requests while the server reads from the bank. */
export const POLL = 5000;

/** Whether the server is reading from a bank, for this window or another one. */
@Injectable({ providedIn: 'root' })
export class BankFetch {
  readonly #users = inject(CurrentUserService);
  readonly #running = signal(stored());
  readonly running = this.#running.asReadonly();
  #asking?: Subscription;

  constructor() {
    addEventListener('storage', () => this.#running.set(stored()));
  }

  /** Whether it is asking for a statement that was closed. */
  get goesOn(): boolean {
    return this.#asking?.closed === false;
  }

  set(running: boolean): void {
    this.#asking?.unsubscribe();
    writeChoice(gettingMoreTransactions, String(running));
    this.#running.set(running);
  }

  /**
   * Goes on after the statement was closed. `ask` emits whether the server is still reading. A failure ends it, and so does
   * another agency or user.
   */
  goOn(ask: () => Observable<boolean>): void {
    const owner = this.#owner();
    const next = (): Observable<boolean> =>
      timer(POLL).pipe(switchMap(() => (this.#owner() === owner ? ask() : of(false))));
    this.#asking?.unsubscribe();
    this.#asking = next()
      .pipe(expand((running) => (running ? next() : EMPTY)))
      .subscribe({ next: (running) => !running && this.set(false), error: () => this.set(false) });
  }

  #owner(): string {
    return `${this.#users.authUser?.uid} ${agencyForRequests()}`;
  }
}
