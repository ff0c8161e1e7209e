import type { Services } from '#local/services';
import { Collection, type CollectionDefinition, type Stored } from './collection.ts';
import type { Database } from './database.ts';

type Opens = (services: Pick<Services, 'db'>) => unknown;
const all: Opens[] = [];

/** Creates all tables at the start, because a refused request would undo their creation. */
export function openAll(services: Pick<Services, 'db'>): void {
  for (const open of all) open(services);
}

/** Returns a function that opens a collection once for each database, so that all areas share it. */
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
