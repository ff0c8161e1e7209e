import { map, type Observable, switchMap } from 'rxjs';
import { editedOver } from '#core/utils/edited-over';

/** Saves a list's entry whole: the user's edits over its latest version, which others may have changed. */
export function saveOverLatest<T extends { db_id: number | null }>(
  list: Observable<readonly T[]>,
  edited: T,
  before: T,
  save: (entry: T) => Observable<unknown>,
): Observable<unknown> {
  return list.pipe(
    map((entries) => entries.find(({ db_id }) => db_id === before.db_id) ?? before),
    switchMap((latest) => save(editedOver(edited, before, latest))),
  );
}
