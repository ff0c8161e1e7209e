import type { DealDetails, DealVisit } from '#deals/deal';
import type { DealsMatchResult } from '#deals/deal-matches';
import type { Call } from '#local/rest/api';
import { Hook } from '#local/store/hook';
import type { StoredCommission, StoredDeal } from './deal-records.ts';

/** The visits of a deal's contact, as far as the user may know them; set by the calendar. */
export const visitsOfDeal = new Hook<
  (call: Pick<Call, 'database' | 'user' | 'rules'>, dealId: number) => DealVisit[]
>();

/** Where the agency keeps its money. The first and the last give the keys of the commissions that they have written or taken out. */
export const commissionBooks = new Hook<{
  book: (database: string, deal: StoredDeal, commissions: StoredCommission[]) => number[];
  /** Lets what was written for a deal follow a change of its commission. */
  follow: (database: string, before: StoredDeal, after: StoredDeal) => void;
  /** Takes out what is still to be paid. */
  takeBack: (database: string, deal: StoredDeal) => number[];
}>();

/** What an agency sees of its partners' deals. */
export interface NetworkDeals {
  /** One deal, by its key or code. "from" is the network, or the partner. */
  read: (database: string, from: string, id: string) => DealDetails | undefined;
  /** Those that fit, by network; the caller finds them in each partner's agency. */
  groups: (database: string, find: (agency: string) => StoredDeal[]) => DealsMatchResult['networks'];
}
export const networkDeals = new Hook<NetworkDeals>();
