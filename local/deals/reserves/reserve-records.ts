import { HOLDING, type PropertyReserve } from '#deals/property-reserve';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import { dealRecords, type StoredDeal } from '../deal-records.ts';

export interface StoredReserve
  extends
    Stored,
    Pick<
      PropertyReserve,
      'proposal' | 'status' | 'finality' | 'start' | 'end' | 'value' | 'guarantee' | 'description'
    > {
  property_id: number;
  contact_id: number | null;
  deal_id: number | null;
  /** The uid of the responsible broker. */
  user: string;
  created_at: string;
  /** When the property, value or period last changed. A deal is won with its latest offer. */
  offered_at?: string | undefined;
  /** When the property or value last changed, or the reserve became a proposal. Extending it doesn't offer a new price. */
  priced_at?: string | undefined;
  /** The end before the reserve was first extended. */
  agreed_end?: string | undefined;
  /** Set if a deal's win or loss has ended the reserve: the deal's key, the former status, and when. */
  ended?: { by: number; was: StoredReserve['status']; at?: string } | undefined;
  /**
   * Set on a won deal's reserve when the tenant has moved out, or a user has offered the property again. It no longer
   * holds the property.
   */
  over?: boolean | undefined;
}

export const reserveRecords = openOnce<StoredReserve>({
  name: 'property_reserve',
  columns: {
    property: (reserve) => reserve.property_id,
    contact: (reserve) => reserve.contact_id ?? 0,
    deal: (reserve) => reserve.deal_id ?? 0,
    user: (reserve) => reserve.user,
    status: (reserve) => reserve.status,
    proposal: (reserve) => reserve.proposal,
    start: (reserve) => reserve.start,
    end: (reserve) => reserve.end,
    offered: (reserve) => reserve.offered_at ?? reserve.created_at,
  },
  orders: [['property'], ['deal'], ['contact'], ['status', 'end']],
});

/** When a broker last gave up a property that they had reserved, by deleting the reserve or moving it. */
export const givenUpReserves = openOnce<Stored & { user: string; property: number; end: string }>({
  name: 'given_up_reserve',
  columns: { user: ({ user }) => user, property: ({ property }) => property },
  orders: [['user', 'property']],
});

export { HOLDING };

/** When the proposal's price was offered. A value that the deal got later stays when it is won. */
export const pricedAt = ({ priced_at, offered_at, created_at }: StoredReserve): string =>
  priced_at ?? offered_at ?? created_at;

export const dealOf = (
  services: Pick<Services, 'db'>,
  database: string,
  { deal_id }: Pick<StoredReserve, 'deal_id'>,
): StoredDeal | undefined => (deal_id ? dealRecords(services).get(database, deal_id) : undefined);
