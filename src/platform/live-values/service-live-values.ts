/*
 * Passes reads and writes of live values to the injected live connection: a read is a watch with
 * its answers unwrapped, a write a single request. Callers can follow the connection's state but
 * not set it.
 */
import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { LiveConnection } from '../service/live-connection';
import { LiveValues } from './live-values';

@Injectable()
export class ServiceLiveValues extends LiveValues {
  readonly #connection = inject(LiveConnection);

  override readonly connected = this.#connection.connected.asObservable();

  override value<T>(path: string): Observable<T | null> {
    return this.#connection.watch<{ data: T | null }>({ do: 'watch-value', path }).pipe(map((answer) => answer.data));
  }

  override update(path: string, values: object): Promise<void> {
    return this.#connection.ask({ do: 'update-value', path, data: values });
  }

  override updateWhenGone(path: string, values: object): Promise<void> {
    // Sent ahead of time, since a client that is gone can't ask any more.
    return this.#connection.ask({ do: 'update-value-when-gone', path, data: values });
  }
}
