import type { DealDetails, DealVisit } from '#deals/deal';
import type { DealsMatchResult } from '#deals/deal-matches';
import type { Call } from '#local/rest/api';
import { Hook } from '#local/store/hook';
import type { StoredCommission, StoredDeal } from './deal-records.ts';

/** Visits of a deal's contact, without what the user may not see. Set by the calendar. */
export const visitsOfDeal = new Hook<
  (call: Pick<Call, 'database' | 'user' | 'rules'>, dealId: number) => DealVisit[]
>();

/** Gives the planned activities of a deal from its former user to the present one. Set by the calendar. */
export const passesOnActivities = new Hook<(database: string, deal: StoredDeal, from: string) => void>();

/**
 * The agency's books, set by the financial area. `book` and `takeBack` return the keys of the commissions that they
 * have booked or removed.
 */
export const commissionBooks = new Hook<{
  book: (database: string, deal: StoredDeal, commissions: StoredCommission[]) => number[];
  /** Returns the keys of the commissions that keep their amount at another value of the deal. */
  fixed: (database: string, deal: StoredDeal) => number[];
  /**
   * Updates what is booked after the deal's amounts or people have changed. Refuses another payee for a commission that
   * is already paid.
   */
  follow: (database: string, before: StoredDeal, after: StoredDeal) => void;
  /** Removes unpaid commissions. */
  takeBack: (database: string, deal: StoredDeal) => number[];
}>();

/** Reads the deals of partner agencies. */
export interface NetworkDeals {
  /** Reads a deal by key or code. `from` is the network or the partner. */
  read: (database: string, from: string, id: string) => DealDetails | undefined;
  /** Collects matching deals by network. `find` searches one partner's agency. */
  groups: (database: string, find: (agency: string) => StoredDeal[]) => DealsMatchResult['networks'];
}
export const networkDeals = new Hook<NetworkDeals>();
