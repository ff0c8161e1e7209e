/*
 * Turns the window's online and offline events into one state, offered both as a signal and as an
 * observable.
 */
import { Injectable } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { BehaviorSubject, distinctUntilChanged, type Observable } from 'rxjs';

/** Whether the browser is online. */
@Injectable({ providedIn: 'root' })
export class ConnectionStatusService {
  readonly #state = new BehaviorSubject(navigator.onLine);
  readonly #changes = this.#state.pipe(distinctUntilChanged());
  /**
   * `requireSync` relies on the `BehaviorSubject` emitting during subscription; with a plain
   * `Subject`, `toSignal` would throw here.
   */
  readonly online = toSignal(this.#changes, { requireSync: true });
  readonly toastConnectionErrorEnabled = true;

  constructor() {
    window.addEventListener('online', () => this.#state.next(true));
    window.addEventListener('offline', () => this.#state.next(false));
  }

  /** Emits the current state at once, then every change. */
  isConnected(): Observable<boolean> {
    return this.#changes;
  }
}
