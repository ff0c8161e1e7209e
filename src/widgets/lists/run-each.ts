import {
  catchError,
  defaultIfEmpty,
  defer,
  from,
  lastValueFrom,
  map,
  mergeMap,
  type Observable,
  of,
  take,
  toArray,
} from 'rxjs';

export interface Outcome<T> {
  item: T;
  /** What went wrong, as the step has put it; nothing when it went well. */
  error?: string;
}

/** More at once would keep other requests waiting. */
const AT_ONCE = 4;

/** Takes a step for every item, a few at a time, and tells what became of each. */
export function runEach<T>(items: readonly T[], step: (item: T) => Observable<unknown>): Promise<Outcome<T>[]> {
  const run = (item: T): Observable<Outcome<T>> =>
    defer(() => step(item)).pipe(
      take(1),
      defaultIfEmpty(undefined),
      map(() => ({ item })),
      catchError((error: unknown) => of({ item, error: String(error) })),
    );
  return lastValueFrom(from(items).pipe(mergeMap(run, AT_ONCE), toArray()));
}
