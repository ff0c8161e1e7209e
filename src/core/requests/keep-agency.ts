import { Observable } from 'rxjs';
import { readChoice } from '#core/choices/local-choices';
import { currentDatabase } from '#core/choices/shared-choices';

/** The agency and the session that requests belong to. */
interface Workplace {
  readonly session: object;
  readonly database: string;
}

let session = {};
/** The agency of this window. If the user changes the agency in another window, this one follows a little later. */
let shown: string | undefined;
/** Set only while `within` runs synchronous code of kept work. */
let kept: Workplace | undefined;

function within<T>(place: Workplace, work: () => T): T {
  const before = kept;
  kept = place;
  try {
    return work();
  } finally {
    kept = before;
  }
}

/** The agency for requests that start now. */
export const agencyForRequests = (): string => kept?.database ?? shown ?? readChoice(currentDatabase) ?? '';

/** Whether requests that start now belong to `keepAgency` work. */
export const isKept = (): boolean => !!kept;

/** Whether the user has signed out since the running work began. */
export const isOutOfSession = (): boolean => !!kept && kept.session !== session;

export function showAgency(database: string | undefined): void {
  shown = database;
}

/** Ends the session, so that work of the signed-out user can't go on with the next user's token. */
export function endSession(): void {
  session = {};
  shown = undefined;
}

/**
 * Sends all requests of a longer task for the user and agency with which it started, even if the user changes the
 * agency meanwhile. Call it when the task starts, and send each request in the function that it returns:
 *
 *     const here = keepAgency();
 *     for (const photo of photos) await here(() => firstValueFrom(this.#photos.insert(photo)));
 *
 * `runEach` and the changes of an opened record already do this.
 */
export function keepAgency(): <T>(send: () => T) => T {
  const place = kept ?? { session, database: agencyForRequests() };
  return (send) => within(place, send);
}

/**
 * For streams that wait for something before they send a request: the request still belongs to the work that
 * subscribed.
 */
export function inSameAgency<T>(source: Observable<T>): Observable<T> {
  return new Observable((subscriber) => {
    if (!kept) return source.subscribe(subscriber);
    const here = keepAgency();
    return source.subscribe({
      next: (value) => here(() => subscriber.next(value)),
      error: (error: unknown) => here(() => subscriber.error(error)),
      complete: () => here(() => subscriber.complete()),
    });
  });
}
