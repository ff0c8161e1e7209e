import type { Services } from '#local/services';
import { Collection, type CollectionDefinition, type Stored } from './collection.ts';
import type { Database } from './database.ts';

type Opens = (services: Pick<Services, 'db'>) => unknown;
const all: Opens[] = [];

/** Opens every kind of record at the start: a table that a refused request had made would be gone with it. */
export function openAll(services: Pick<Services, 'db'>): void {
  for (const open of all) open(services);
}

/** Records that several areas read: each opens them by the same function, and they are opened once for each store. */
export function openOnce<T extends Stored>(
  definition: CollectionDefinition<T>,
): (services: Pick<Services, 'db'>) => Collection<T> {
  const opened = new WeakMap<Database, Collection<T>>();
  const open = ({ db }: Pick<Services, 'db'>): Collection<T> => {
    let records = opened.get(db);
    if (!records) opened.set(db, (records = new Collection(db, definition)));
    return records;
  };
  all.push(open);
  return open;
}
