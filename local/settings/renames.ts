import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import { SharedHook } from '#local/store/hook';

export interface Renaming {
  database: string;
  /**
   * The kind of entry: "media_source", "property_type", "property_feature", "neighborhood", "deals_lost_reason",
   * "contact_tag" or "financial_category".
   */
  kind: string;
  from: string;
  to: string;
  /** The entry before it was renamed. Some records refer to its key. */
  entry: object & { db_id: number };
}

type Follows = (renaming: Renaming) => void;
const followers = new SharedHook<Follows>();

/** Past renamings, so that restored records get the current names. */
const renamings = openOnce<Stored & Omit<Renaming, 'database'> & { at: string }>({
  name: 'renaming',
  columns: { at: (renaming) => renaming.at },
  orders: [['at']],
});

/** Areas whose records store entries by name register here how to update them. */
export function registerRenames(services: Pick<Services, 'db'>, follow: Follows): void {
  followers.add(services, follow);
}

export function tellRenamed(services: Pick<Services, 'db'>, renaming: Renaming): void {
  const { database, ...known } = renaming;
  renamings(services).insert(database, { ...known, at: new Date().toISOString() });
  for (const follow of followers.all(services)) follow(renaming);
}

/** The renamings since a time, the oldest first. */
export const renamedSince = (services: Pick<Services, 'db'>, database: string, at: string): Renaming[] =>
  renamings(services)
    .all(database, { at: { from: at } }, ['at'])
    .map((renaming) => ({ ...renaming, database }));
