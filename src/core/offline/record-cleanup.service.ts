import { inject, Injectable } from '@angular/core';
import { distinctUntilChanged, map } from 'rxjs';
import { CurrentUserService } from '#core/user/current-user.service';
import { DeviceDatabase } from './device-database';
import type { OfflineDocument } from './offline-document';
import { isRemovable } from './upkeep';

/** The name of a store with its user and agency: "contacts:ana:serra-azul". */
const STORE = /^\w+:(.+):([^:]+)$/;

const isUnsent = (record: OfflineDocument): boolean => record.db_id === '0' || !isRemovable(record, Infinity);

/**
 * The records that the server has and that can be deleted here. Records that unsent ones refer to stay: a waiting photo
 * finds its property by `_id`.
 */
export function sentRecords(records: readonly OfflineDocument[]): OfflineDocument[] {
  const unsent = JSON.stringify(records.filter(isUnsent));
  return records.filter((record) => !isUnsent(record) && !unsent.includes(record._id));
}

/**
 * Deletes records from the device when their user signs out or no longer works in the agency. Records that the server
 * doesn't have yet stay for that user.
 */
@Injectable({ providedIn: 'root' })
export class RecordCleanup {
  readonly #users = inject(CurrentUserService);

  constructor() {
    // After a failure, the next start tries again.
    this.#users.currentUser
      .pipe(
        map(() => [this.#users.authUser?.uid, ...this.#agencies()].join()),
        distinctUntilChanged(),
      )
      .subscribe(() => void this.#clear().catch(() => undefined));
  }

  async #clear(): Promise<void> {
    const names = (await indexedDB.databases()).map(({ name = '' }) => name).filter((name) => this.#isLeft(name));
    const stores = await Promise.all(
      names.map(async (name) => {
        const store = new DeviceDatabase<OfflineDocument>(name);
        return { name, store, records: await store.all() };
      }),
    );
    const sent = new Set(sentRecords(stores.flatMap(({ records }) => records)));
    for (const { name, store, records } of stores) {
      for (const { _id, _rev } of records.filter((record) => sent.has(record)))
        await store.change(_id, (now) => (now._rev === _rev && this.#isLeft(name) ? undefined : now), true);
    }
  }

  #isLeft(name: string): boolean {
    const [, uid, database = ''] = STORE.exec(name) ?? [];
    if (!uid || uid !== this.#users.authUser?.uid) return !!uid;
    // The user's profile may not have loaded yet.
    return this.#users.user()?.uid === uid && !this.#agencies().includes(database);
  }

  #agencies(): string[] {
    const accounts = this.#users.user()?.profile.databases_config ?? [];
    return accounts.filter(({ active }) => active).map(({ database }) => database);
  }
}
