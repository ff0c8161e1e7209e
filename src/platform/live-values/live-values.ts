import type { Observable } from 'rxjs';

/** A tree of small live values on the server: presence, unread marks, counters. */
export abstract class LiveValues {
  abstract readonly connected: Observable<boolean>;
  /** Emits the value under the path now and after every change; null while there is none. */
  abstract value<T>(path: string): Observable<T | null>;
  abstract update(path: string, values: object): Promise<void>;
  /** The server makes this update when the client disconnects. */
  abstract updateWhenGone(path: string, values: object): Promise<void>;
}
