import { inject, Injectable } from '@angular/core';
import { catchError, EMPTY, exhaustMap, filter, from, merge, type Observable } from 'rxjs';
import { readChoice, recordChoice, writeChoice } from '#core/choices/local-choices';
import { ConnectionStatusService } from '#core/environment/connection-status.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { keepAgency } from '#core/requests/keep-agency';
import { isUnanswered, RequestError } from '#core/requests/request-error';
import { DeviceDatabases } from './device-databases.service';
import type { OfflineDocument } from './offline-document';
import { isRemovable } from './upkeep';

/** The user's rules when the copies of each store were last checked. */
const checkedRules = recordChoice<Record<string, string>>('checked_rules', 'user');

/**
 * Deletes copies of records that the user may no longer see. It reads all copies of a store again when the user's rules
 * have changed, also if that happened while the app was closed.
 */
@Injectable({ providedIn: 'root' })
export class CopyCheck {
  readonly #stores = inject(DeviceDatabases);
  readonly #permissions = inject(PermissionStoreService);
  readonly #connection = inject(ConnectionStatusService);

  /** For background work. `read` must ask the server, and update the copy: new rules may hide single fields. */
  follow<T extends OfflineDocument>(store: string, read: (copy: T) => Promise<unknown>): Observable<unknown> {
    return merge(this.#connection.isConnected().pipe(filter(Boolean)), this.#permissions.rulesChanged).pipe(
      exhaustMap(() => from(this.#check(store, read)).pipe(catchError(() => EMPTY))),
    );
  }

  async #check<T extends OfflineDocument>(name: string, read: (copy: T) => Promise<unknown>): Promise<void> {
    const [here, owner] = [keepAgency(), this.#stores.owner()];
    const key = `${name}:${owner.database}`;
    const rules = (): string => JSON.stringify(this.#permissions.rules());
    while (
      this.#permissions.rulesKnown() &&
      this.#stores.isInUse(owner) &&
      readChoice(checkedRules)?.[key] !== rules()
    ) {
      const checked = rules();
      const store = this.#stores.store<T>(name, owner);
      for (const copy of (await store.all()).filter((one) => isRemovable(one, Infinity)))
        await here(() => read(copy)).catch(async (error: unknown) => {
          if (isUnanswered(error)) throw error;
          if (![403, 404].includes(RequestError.from(error).status)) return;
          await store.change(copy._id, (now) => (now._rev === copy._rev ? undefined : now), true);
        });
      if (this.#stores.isInUse(owner)) writeChoice(checkedRules, { ...readChoice(checkedRules), [key]: checked });
    }
  }
}
