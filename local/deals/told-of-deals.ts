import type { DealVisit } from '#deals/deal';
import { Told } from '#local/store/told';
import type { StoredCommission, StoredDeal } from './deal-records.ts';

/** The visits of a deal's contact, which the calendar keeps and tells. */
export const visitsOfDeal = new Told<(database: string, dealId: number) => DealVisit[]>();

/** Books commissions of a deal where the agency keeps its money, and gives the keys of those that it has booked. */
export const booksCommissions = new Told<(database: string, deal: StoredDeal, commissions: StoredCommission[]) => number[]>();
