import { Observable } from 'rxjs';
import { readChoice } from '#core/choices/local-choices';
import { currentDatabase } from '#core/choices/shared-choices';

/** Where requests go: an agency, for as long as its user is signed in. */
interface Workplace {
  readonly session: object;
  readonly database: string;
}

let session = {};
/** The agency that this window shows. Another window may have chosen another one, which this window follows a moment later. */
let shown: string | undefined;
/** Set only while code of kept work runs; nothing else can run meanwhile. */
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

/** The agency that a request is for if it leaves now. */
export const agencyForRequests = (): string => kept?.database ?? shown ?? readChoice(currentDatabase) ?? '';

/** Whether requests that leave now belong to work that `keepAgency` keeps in its place. */
export const isKept = (): boolean => !!kept;

/** Whether the user has signed out since the work that is running now began. */
export const isOutOfSession = (): boolean => !!kept && kept.session !== session;

export function showAgency(database: string | undefined): void {
  shown = database;
}

/** What is still under way for a user who has signed out ends; nobody else's token may finish it. */
export function endSession(): void {
  session = {};
  shown = undefined;
}

/**
 * Keeps work of several requests in the agency, and for the user, that it begins with, whatever the user chooses
 * meanwhile. Call it where the work begins, and send each request within what it returns:
 *
 *     const here = keepAgency();
 *     for (const photo of photos) await here(() => firstValueFrom(this.#photos.insert(photo)));
 *
 * `runEach` and the changes of an opened record do so themselves.
 */
export function keepAgency(): <T>(send: () => T) => T {
  const place = kept ?? { session, database: agencyForRequests() };
  return (send) => within(place, send);
}

/** For a stream that waits for something else before it sends a request: the request stays with the work that subscribed. */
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
