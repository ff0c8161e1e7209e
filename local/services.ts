import type { Accounts } from '#local/identity/accounts';
import type { Files } from '#local/files/files';
import type { Documents } from '#local/live/documents';
import type { LiveValueStore } from '#local/live/live-values';
import type { Api } from '#local/rest/api';
import type { Database } from '#local/store/database';
import type { DemoAgency } from '#local/demo/agencies';
import type { DemoBook } from '#local/demo/book';

/** What the resources of an area build on. */
export interface Services {
  db: Database;
  accounts: Accounts;
  documents: Documents;
  values: LiveValueStore;
  files: Files;
  api: Api;
}

/** An area's side of the local services. */
export interface LocalArea {
  /** Opens the area's records and registers its resources. */
  register: (services: Services) => void;
  /** Does what its time has brought; asked every minute. */
  everyMinute?: (services: Services) => void;
  /** Writes the area's demo records of one agency; runs once, in the order of the areas. The story stands in local/demo/story.ts. */
  demo?: (services: Services, agency: DemoAgency, book: DemoBook) => void;
}
