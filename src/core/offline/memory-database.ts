/*
 * Keeps records in a map by `_id` and counts revisions as the device's store does, but without
 * transactions or a check for room. Tests can read and alter the same map through `records`.
 */
import type { DeviceDatabase } from './device-database';
import type { OfflineDocument } from './offline-document';

/** Replaces `DeviceDatabase` in unit tests, which have no IndexedDB. */
export function memoryDatabase<T extends OfflineDocument>(
  ...kept: T[]
): DeviceDatabase<T> & { records: Map<string, T> } {
  const records = new Map(kept.map((record) => [record._id, record]));
  const database = {
    records,
    all: async () => [...records.values()],
    get: async (id: string) => records.get(id),
    find: async (by: 'code' | 'db_id', value: string, fits: (record: T) => boolean = () => true) =>
      value && value !== '0' ? [...records.values()].find((record) => record[by] === value && fits(record)) : undefined,
    insert: async (record: T) => {
      const stored = { ...record, _id: record._id || `made-${records.size + 1}`, _rev: 1 };
      records.set(stored._id, stored);
      return stored;
    },
    change: async (id: string, edit: (record: T) => T | undefined) => {
      const before = records.get(id);
      const after = before && edit(before);
      // The same object keeps its `_rev`; a new one raises it, say from 1 to 2, and can't change
      // the key.
      if (after && after !== before) records.set(id, { ...after, _id: id, _rev: before._rev + 1 });
      // An unknown id also gets here, without a call of `edit`, and gives undefined.
      if (!after) records.delete(id);
      return records.get(id);
    },
    remove: async (id: string) => void records.delete(id),
  };
  // An object literal can't have the `#` members of the class, hence the cast.
  return database as DeviceDatabase<T> & { records: Map<string, T> };
}
