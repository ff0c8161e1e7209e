import type { Services } from '#local/services';
import { Collection, type CollectionDefinition, type Stored } from './collection.ts';
import type { Database } from './database.ts';

/** Records that several areas read: each opens them by the same function, and they are opened once for each store. */
export function openOnce<T extends Stored>(
  definition: CollectionDefinition<T>,
): (services: Pick<Services, 'db'>) => Collection<T> {
  const opened = new WeakMap<Database, Collection<T>>();
  return ({ db }) => {
    let records = opened.get(db);
    if (!records) opened.set(db, (records = new Collection(db, definition)));
    return records;
  };
}
