import { catchError, defaultIfEmpty, from, lastValueFrom, map, mergeMap, Observable, of, take, toArray } from 'rxjs';
import { keepAgency } from '#core/requests/keep-agency';
import { askBeforeUnload } from '#platform/device/ask-before-unload';

export interface Outcome<T> {
  item: T;
  /** The message of the failed step; undefined if it succeeded. */
  error?: string;
}

/** How many steps run at the same time, unless the caller sets it. More would delay other requests. */
const AT_ONCE = 4;

/**
 * Runs `step` for every item, a few at a time, and resolves with all outcomes. All requests go to the agency in use at
 * the start. Until the end, the browser asks before it closes the window, unless `goesOnLater` says that unfinished
 * work is resumed later.
 */
export function runEach<T>(
  items: readonly T[],
  step: (item: T) => Observable<unknown>,
  goesOnLater = false,
  atOnce = AT_ONCE,
): Promise<Outcome<T>[]> {
  const here = keepAgency();
  const run = (item: T): Observable<Outcome<T>> =>
    new Observable((subscriber) => here(() => step(item).subscribe(subscriber))).pipe(
      take(1),
      defaultIfEmpty(undefined),
      map(() => ({ item })),
      catchError((error: unknown) => of({ item, error: String(error) })),
    );
  const all = lastValueFrom(from(items).pipe(mergeMap(run, atOnce), toArray()));
  return goesOnLater ? all : askBeforeUnload(all);
}
