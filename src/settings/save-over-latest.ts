import { defer, map, type Observable } from 'rxjs';
import type { Merging } from '#core/notices/merging.service';

/** Saves a list's entry whole: the user's edits over its latest version, which others may have changed. */
export function saveOverLatest<T extends { db_id: number | null }>(
  merging: Merging,
  list: Observable<readonly T[]>,
  edited: T,
  before: T,
  save: (entry: T) => Observable<unknown>,
): Observable<unknown> {
  const read = (): Observable<T> =>
    list.pipe(map((entries) => entries.find(({ db_id }) => db_id === before.db_id) ?? before));
  return defer(() => merging.save(edited, before, read, save));
}
