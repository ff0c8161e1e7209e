/*
 * Translates between the single cursor string of a paged list and the cursor with page number that
 * lease requests take, and splits each answer into rows, next cursor and totals.
 */
import { map, type Observable } from 'rxjs';
import { nextPageCursor, readPageCursor } from '#widgets/lists/page-cursor';
import type { AgreementsPage } from '../inputs/lists/agreement-rows';
import type { LeaseSummary } from '../lease';
import type { LeaseList } from '../lease-answers';

/** Reads one page of leases for a `PagedList`. Only the first page has the count. */
export function leasePage(
  cursor: string,
  read: (cursor: string, page: number) => Observable<LeaseList>,
): Observable<AgreementsPage<LeaseSummary, Omit<LeaseList, 'leases' | 'cursor'>>> {
  const at = readPageCursor(cursor);
  // A page without rows ignores the cursor in its answer, so nextPageCursor is not called for it.
  return read(at.cursor, at.cursor_current_page).pipe(
    map(({ leases, cursor: next, ...totals }) => ({
      rows: leases,
      cursor: leases.length ? nextPageCursor(at, next) : '',
      totals,
      ...(!cursor && { count: totals.count }),
    })),
  );
}
