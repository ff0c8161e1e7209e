import { inject, Injectable } from '@angular/core';
import { distinctUntilChanged, map } from 'rxjs';
import { CurrentUserService } from '#core/user/current-user.service';
import { DeviceDatabase } from './device-database';
import type { OfflineDocument } from './offline-document';
import { isRemovable } from './upkeep';

/** "contacts:ana:serra-azul": a store, its user and the agency. */
const STORE = /^\w+:(.+):([^:]+)$/;

const isUnsent = (record: OfflineDocument): boolean => record.db_id === '0' || !isRemovable(record, Infinity);

/** What the server has, but for what unsent records refer to: a photo that waits finds its property by the key here. */
export function sentRecords(records: readonly OfflineDocument[]): OfflineDocument[] {
  const unsent = JSON.stringify(records.filter(isUnsent));
  return records.filter((record) => !isUnsent(record) && !unsent.includes(record._id));
}

/**
 * Removes records from the device whose user has signed out, or works no longer in their agency. What the server
 * hasn't taken yet stays for the user who wrote it.
 */
@Injectable({ providedIn: 'root' })
export class LeftRecords {
  readonly #users = inject(CurrentUserService);

  constructor() {
    // What fails is tried again at the next start.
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
        await store.change(_id, (now) => (now._rev === _rev && this.#isLeft(name) ? undefined : now));
    }
  }

  #isLeft(name: string): boolean {
    const [, uid, database = ''] = STORE.exec(name) ?? [];
    if (!uid || uid !== this.#users.authUser?.uid) return !!uid;
    // The user's record may still be on its way.
    return this.#users.user()?.uid === uid && !this.#agencies().includes(database);
  }

  #agencies(): string[] {
    const accounts = this.#users.user()?.profile.databases_config ?? [];
    return accounts.filter(({ active }) => active).map(({ database }) => database);
  }
}
