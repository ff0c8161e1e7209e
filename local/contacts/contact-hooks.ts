import { Hook } from '#local/store/hook';
import type { StoredContact } from './contact-records.ts';

/**
 * Accounts that replace others of the contact: new Pix keys by the former ones, and ids of bank accounts likewise. An
 * edited bank account replaces itself.
 */
export interface ReplacedAccounts {
  pix: ReadonlyMap<string, StoredContact['pix'][number]>;
  banks: ReadonlyMap<string, string>;
}

/** Called after a contact's accounts were saved. Lets its leases, and planned payouts, pay into the new ones. Set by the leases area. */
export const replacesAccounts = new Hook<
  (database: string, contact: StoredContact, replaced: ReplacedAccounts, by: string) => void
>();
