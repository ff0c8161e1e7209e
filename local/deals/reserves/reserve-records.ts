import type { PropertyReserve } from '#deals/property-reserve';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';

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
  /** The uid of the broker who is responsible. */
  user: string;
  created_at: string;
  /** Which deal has ended it by its win or loss, and what it was before. */
  ended?: { by: number; was: StoredReserve['status'] } | undefined;
  /** Of a won deal: its tenant has left, or people have offered the home again. It holds the home no longer. */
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
  },
  orders: [['property'], ['deal'], ['contact'], ['status', 'end']],
});

/** These keep a property from others. */
export const HOLDING: readonly StoredReserve['status'][] = ['active', 'pending', 'accepted'];
