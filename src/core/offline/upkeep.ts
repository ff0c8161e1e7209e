import { catchError, EMPTY, filter, first, type Observable, switchMap, timer } from 'rxjs';
import type { PlatformService } from '#core/environment/platform.service';
import { isPending, type OfflineDocument } from './offline-document';

/** A record that nobody has opened for so long is read anew when it is needed. */
export const KEPT_FOR = 90 * 86_400_000;
/** The first pages come before the housekeeping. */
const PAUSE = 2_000;

/** Whether a copy may make room: the server has it, and nobody has looked at it since then. */
export function isRemovable(copy: OfflineDocument, changedUpTo: number): boolean {
  return !isPending(copy) && copy.refusal === undefined && (copy.last_updated_at ?? 0) <= changedUpTo;
}

/** Does the work once, soon after the start. What fails has its next turn at the next start. */
export function housekeeping(platform: PlatformService, work: () => Observable<unknown>): Observable<unknown> {
  return timer(PAUSE).pipe(
    switchMap(() => platform.hasConnection().pipe(first())),
    // Who is away from any network for long needs every copy.
    filter(Boolean),
    switchMap(work),
    catchError(() => EMPTY),
  );
}
