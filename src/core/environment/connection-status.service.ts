import { Injectable, signal } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import type { Observable } from 'rxjs';

/** Whether the browser is online. */
@Injectable({ providedIn: 'root' })
export class ConnectionStatusService {
  readonly #online = signal(navigator.onLine);
  readonly online = this.#online.asReadonly();
  readonly toastConnectionErrorEnabled = true;
  readonly #changes = toObservable(this.#online);

  constructor() {
    window.addEventListener('online', () => this.#online.set(true));
    window.addEventListener('offline', () => this.#online.set(false));
  }

  /** Emits the current state, then every change. */
  isConnected(): Observable<boolean> {
    return this.#changes;
  }
}
