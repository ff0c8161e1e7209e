import type { Accounts } from '#local/identity/accounts';
import type { Files } from '#local/files/files';
import type { Documents } from '#local/live/documents';
import type { LiveValueStore } from '#local/live/live-values';
import type { Api } from '#local/rest/api';
import type { Database } from '#local/store/database';
import type { DemoAgency } from '#local/demo/agencies';
import type { DemoBook } from '#local/demo/book';

export interface Services {
  db: Database;
  accounts: Accounts;
  documents: Documents;
  values: LiveValueStore;
  files: Files;
  api: Api;
}

export interface LocalArea {
  /** Registers the area's routes and hooks. */
  register: (services: Services) => void;
  /** Called every minute, for reminders and other work that is due. */
  everyMinute?: (services: Services) => void;
  /** Writes the area's demo records for one agency, at the first start only. See local/demo/story.ts. */
  demo?: (services: Services, agency: DemoAgency, book: DemoBook) => void;
}
