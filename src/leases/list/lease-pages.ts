import { map, type Observable } from 'rxjs';
import { nextPageCursor, readPageCursor } from '#widgets/lists/page-cursor';
import type { RowsPage } from '#widgets/lists/paged-list';
import type { LeaseSummary } from '../lease';
import type { LeaseList } from '../lease-answers';

/** One page of leases, as a `PagedList` reads it. The count comes with the first one. */
export function leasePage(
  cursor: string,
  read: (cursor: string, page: number) => Observable<LeaseList>,
): Observable<RowsPage<LeaseSummary>> {
  const at = readPageCursor(cursor);
  return read(at.cursor, at.cursor_current_page).pipe(
    map(({ leases, cursor: next, count }) => ({
      rows: leases,
      cursor: leases.length ? nextPageCursor(at, next) : '',
      ...(!cursor && { count }),
    })),
  );
}
