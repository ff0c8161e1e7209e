import { Hook } from '#local/store/hook';
import type { StoredContact } from './contact-records.ts';

/** Called after a contact's accounts were saved. Its leases, and planned payouts, follow them. Set by the leases area. */
export const accountsSaved = new Hook<
  (database: string, contact: StoredContact, before: StoredContact | undefined, by: string) => void
>();
