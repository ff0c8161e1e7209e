import type { LandlordPayee } from '#financial/landlords/landlord-account';
import { Hook } from '#local/store/hook';
import type { StoredLandlordAccount } from './landlord-records.ts';

/** Who gets the available amount of an account, according to the leases. Set by the invoices area. */
export const payeesOfBalance = new Hook<
  (database: string, account: StoredLandlordAccount, available: number) => LandlordPayee[]
>();
