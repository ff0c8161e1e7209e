import { inject, Injectable } from '@angular/core';
import { Identity } from '#platform/identity/identity';
import { DeviceDatabase } from './device-database';
import type { OfflineDocument } from './offline-document';
import { isRemovable } from './upkeep';

/** "contacts:ana:serra-azul": a store, its user and the agency. */
const STORE = /^\w+:(.+):[^:]+$/;

const isUnsent = (record: OfflineDocument): boolean => record.db_id === '0' || !isRemovable(record, Infinity);

/** What the server has, but for what unsent records refer to: a photo that waits finds its property by the key here. */
export function sentRecords(records: readonly OfflineDocument[]): OfflineDocument[] {
  const unsent = JSON.stringify(records.filter(isUnsent));
  return records.filter((record) => !isUnsent(record) && !unsent.includes(record._id));
}

/**
 * Removes the records of signed-out users from the device, at every sign-out and after the start. What the server
 * hasn't taken yet stays for the user who wrote it.
 */
@Injectable({ providedIn: 'root' })
export class LeftRecords {
  readonly #identity = inject(Identity);

  constructor() {
    // What fails is tried again at the next start.
    this.#identity.authState.subscribe(() => void this.#clear().catch(() => undefined));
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
    const [, uid] = STORE.exec(name) ?? [];
    return !!uid && uid !== this.#identity.currentUser?.uid;
  }
}
