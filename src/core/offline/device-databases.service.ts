import { inject, Injectable } from '@angular/core';
import { agencyForRequests } from '#core/requests/keep-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { DeviceDatabase } from './device-database';
import type { OfflineDocument } from './offline-document';

/** The user and agency of a store's records. They are uploaded only for this user, to this agency. */
export interface StoreOwner {
  uid: string;
  database: string;
}

/**
 * The stores on the device. Each user has separate ones for each agency. Records that wait for their upload stay there
 * when the user signs out or changes the agency.
 */
@Injectable({ providedIn: 'root' })
export class DeviceDatabases {
  readonly #users = inject(CurrentUserService);
  readonly #open = new Map<string, DeviceDatabase<OfflineDocument>>();

  /** The signed-in user, and the current agency or that of the running `keepAgency` work. */
  owner(): StoreOwner {
    const uid = this.#users.authUser?.uid;
    const user = this.#users.user();
    const database = agencyForRequests() || user?.profile.databases_config.find((account) => account.active)?.database;
    if (!uid || uid !== user?.uid || !database) throw new Error('signed_out');
    return { uid, database };
  }

  isInUse({ uid, database }: StoreOwner): boolean {
    try {
      const owner = this.owner();
      return owner.uid === uid && owner.database === database;
    } catch {
      return false;
    }
  }

  /** The signed-in user in each agency with stores on this device; the current agency is first. */
  async owners(): Promise<StoreOwner[]> {
    const { uid, database } = this.owner();
    const accounts = this.#users.user()?.profile.databases_config ?? [];
    const kept = (await indexedDB.databases()).map(({ name = '' }) => name);
    const others = accounts.filter(
      (account) =>
        account.active && account.database !== database && kept.some((name) => name.endsWith(suffix(uid, account))),
    );
    return [database, ...others.map((account) => account.database)].map((one) => ({ uid, database: one }));
  }

  /** The store of a name such as "contacts", by default for the current user and agency. */
  store<T extends OfflineDocument>(name: string, owner = this.owner()): DeviceDatabase<T> {
    const full = name + suffix(owner.uid, owner);
    let store = this.#open.get(full);
    if (!store) this.#open.set(full, (store = new DeviceDatabase<OfflineDocument>(full)));
    return store as DeviceDatabase<T>;
  }
}

function suffix(uid: string, { database }: { database: string }): string {
  return `:${uid}:${database}`;
}
