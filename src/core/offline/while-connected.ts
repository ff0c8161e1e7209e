import { catchError, first, type Observable, of, switchMap, throwError } from 'rxjs';
import type { PlatformService } from '#core/environment/platform.service';
import { inSameAgency } from '#core/requests/keep-agency';
import { RequestError } from '#core/requests/request-error';

type Platform = Pick<PlatformService, 'isInstalledApp' | 'hasConnection'>;

/** One value. A page in a browser always asks the server. */
export function isConnected(platform: Platform): Observable<boolean> {
  return platform.isInstalledApp ? platform.hasConnection().pipe(first(), inSameAgency) : of(true);
}

/**
 * Asks the server while the installed app can, else the device. A network alone doesn't tell that the
 * server can be reached: where no reply comes, the device answers as well. It answers with all that it
 * has, and so with no further page of what the server began.
 */
export function whileConnected<T>(
  platform: Platform,
  online: () => Observable<T>,
  offline: () => Observable<T>,
  isFurtherPage = false,
): Observable<T> {
  if (!platform.isInstalledApp || isFurtherPage) return online();
  return isConnected(platform).pipe(
    switchMap((connected) => (connected ? online() : offline())),
    catchError((error: unknown) =>
      error instanceof RequestError && error.status === 0 ? offline() : throwError(() => error),
    ),
  );
}
