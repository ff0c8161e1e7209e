import { catchError, defaultIfEmpty, from, lastValueFrom, map, mergeMap, Observable, of, take, toArray } from 'rxjs';
import { keepAgency } from '#core/requests/keep-agency';
import { askBeforeUnload } from '#platform/device/ask-before-unload';

export interface Outcome<T> {
  item: T;
  /** What went wrong, as the step has put it; nothing when it went well. */
  error?: string;
}

/** More at once would keep other requests waiting. */
const AT_ONCE = 4;

/**
 * Takes a step for every item, a few at a time and all in the agency in use now, and tells what became of each. The
 * window asks before it is closed meanwhile, unless the rest `goesOnLater`.
 */
export function runEach<T>(
  items: readonly T[],
  step: (item: T) => Observable<unknown>,
  goesOnLater = false,
): Promise<Outcome<T>[]> {
  const here = keepAgency();
  const run = (item: T): Observable<Outcome<T>> =>
    new Observable((subscriber) => here(() => step(item).subscribe(subscriber))).pipe(
      take(1),
      defaultIfEmpty(undefined),
      map(() => ({ item })),
      catchError((error: unknown) => of({ item, error: String(error) })),
    );
  const all = lastValueFrom(from(items).pipe(mergeMap(run, AT_ONCE), toArray()));
  return goesOnLater ? all : askBeforeUnload(all);
}
