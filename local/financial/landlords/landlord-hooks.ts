import type { LandlordPayee } from '#financial/landlords/landlord-account';
import { Hook } from '#local/store/hook';
import type { StoredLandlordAccount, StoredLandlordEntry } from './landlord-records.ts';

/** Who gets the available amount of an account, according to the leases. Set by the invoices area. */
export const payeesOfBalance = new Hook<
  (database: string, account: StoredLandlordAccount, available: number) => LandlordPayee[]
>();

/**
 * Lets the planned payouts of invoices follow a debit that was linked to them, changed, unlinked or deleted. Set by the
 * invoices area.
 */
export const deductsDebit = new Hook<
  (database: string, before: StoredLandlordEntry | undefined, after: StoredLandlordEntry | undefined) => void
>();
