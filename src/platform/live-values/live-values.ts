import type { Observable } from 'rxjs';

/** The hosted tree of small live values: presence, unread marks, counters. */
export abstract class LiveValues {
  /** Whether the values are live right now. */
  abstract readonly connected: Observable<boolean>;
  /** The value under the path, now and after every change; null while there is none. */
  abstract value<T>(path: string): Observable<T | null>;
  abstract update(path: string, values: object): Promise<void>;
  /** Leaves an update with the service, which makes it when this client is gone. */
  abstract updateWhenGone(path: string, values: object): Promise<void>;
}
