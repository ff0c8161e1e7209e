import { inject, Injectable } from '@angular/core';
import { agencyForRequests } from '#core/requests/keep-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { DeviceDatabase } from './device-database';
import type { OfflineDocument } from './offline-document';

/** Whose records a store holds: they go up for this user, to this agency, and to no other. */
export interface StoreOwner {
  uid: string;
  database: string;
}

/**
 * The device's stores. Each user has stores of their own in each agency; what one has written
 * without a connection waits there through sign-outs and switches.
 */
@Injectable({ providedIn: 'root' })
export class DeviceDatabases {
  readonly #users = inject(CurrentUserService);
  readonly #open = new Map<string, DeviceDatabase<OfflineDocument>>();

  /** The signed-in user in the agency in use, or in that of the work that is running. */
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

  /** The signed-in user in every agency that they have records of here; the one in use comes first. */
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

  /** "contacts", "leads", "properties" and so on, for the user and agency in use unless others are named. */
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
