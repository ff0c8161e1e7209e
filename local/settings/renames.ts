import type { Services } from '#local/services';
import { Told } from '#local/store/told';

export interface Renaming {
  database: string;
  /** What the entry is: "media_source", "property_type", "property_feature", "neighborhood" or "deals_lost_reason". */
  kind: string;
  from: string;
  to: string;
  /** The entry as it stood before, by which its records are found. */
  entry: object & { db_id: number };
}

type Follows = (renaming: Renaming) => void;
const followers = new Told<Follows[]>();

/** Areas whose records call the entries of a list by their name say here how they take up a new one. */
export function followsNames(services: Pick<Services, 'db'>, follow: Follows): void {
  followers.tell(services, [...(followers.ask(services) ?? []), follow]);
}

export function tellRenamed(services: Pick<Services, 'db'>, renaming: Renaming): void {
  for (const follow of followers.ask(services) ?? []) follow(renaming);
}
