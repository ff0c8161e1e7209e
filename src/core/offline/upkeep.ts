import { catchError, EMPTY, filter, first, type Observable, switchMap, timer } from 'rxjs';
import type { PlatformService } from '#core/environment/platform.service';
import { isPending, type OfflineDocument } from './offline-document';

/** Copies that were not opened for this long are deleted. The app loads them again when needed. */
export const KEPT_FOR = 90 * 86_400_000;
/** Let the first pages load before. */
const PAUSE = 2_000;

/** Whether a copy may be deleted: the server has it, and it wasn't updated since the given time. */
export function isRemovable(copy: OfflineDocument, changedUpTo: number): boolean {
  return !isPending(copy) && copy.refusal === undefined && !copy.refused && (copy.last_updated_at ?? 0) <= changedUpTo;
}

/** Does the work once, shortly after the start. After a failure, the next start tries again. */
export function housekeeping(platform: PlatformService, work: () => Observable<unknown>): Observable<unknown> {
  return timer(PAUSE).pipe(
    switchMap(() => platform.hasConnection().pipe(first())),
    // Offline, the user needs every copy.
    filter(Boolean),
    switchMap(work),
    catchError(() => EMPTY),
  );
}
