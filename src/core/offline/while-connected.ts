import { catchError, first, type Observable, of, switchMap, throwError } from 'rxjs';
import type { PlatformService } from '#core/environment/platform.service';
import { inSameAgency } from '#core/requests/keep-agency';
import { isUnanswered } from '#core/requests/request-error';

type Platform = Pick<PlatformService, 'isInstalledApp' | 'hasConnection'>;

/** Emits once. Always true in a browser, which has no copies to read instead. */
export function isConnected(platform: Platform): Observable<boolean> {
  return platform.isInstalledApp ? platform.hasConnection().pipe(first(), inSameAgency) : of(true);
}

/**
 * Asks the server if the installed app is online, else the device. If the services don't answer, the device does,
 * too. The device always returns all records, so further pages only come from the server.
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
    catchError((error: unknown) => (isUnanswered(error) ? offline() : throwError(() => error))),
  );
}
