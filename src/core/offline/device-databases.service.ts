import { inject, Injectable } from '@angular/core';
import { readChoice } from '#core/choices/local-choices';
import { currentDatabase } from '#core/choices/shared-choices';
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

  /** The signed-in user in the agency in use. */
  owner(): StoreOwner {
    const uid = this.#users.authUser?.uid;
    const profile = this.#users.user()?.profile;
    const database = readChoice(currentDatabase) || profile?.databases_config.find((account) => account.active)?.database;
    if (!uid || !database) throw new Error('signed_out');
    return { uid, database };
  }

  /** "contacts", "leads", "properties" and so on, for the user and agency in use unless others are named. */
  store<T extends OfflineDocument>(name: string, { uid, database } = this.owner()): DeviceDatabase<T> {
    const full = `${name}:${uid}:${database}`;
    let store = this.#open.get(full);
    if (!store) this.#open.set(full, (store = new DeviceDatabase<OfflineDocument>(full)));
    return store as unknown as DeviceDatabase<T>;
  }
}
