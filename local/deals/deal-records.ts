import type { Deal, DealCommission, DealLinkType, DealParticipant, PresentedProperty } from '#deals/deal';
import type { DealSearchProfile } from '#deals/deal-search-profile';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';

/** What a deal keeps as clients send it. */
export const plainFields = [
  'title',
  'description',
  'date_close',
  'lost_reason',
  'lost_comment',
  'interest',
  'value',
  'entry_value',
  'monthly_income',
  'vacation_start',
  'vacation_end',
  'guarantee',
  'send_property_match',
  'send_property_match_by_whatsapp',
] as const satisfies readonly (keyof Deal)[];

/** What only those may change who may split commissions. */
export const commissionFields = [
  'commission',
  'commission_percent',
  'commission_mode_calc',
  'net_commission',
  'generate_financial_income',
  'generate_gross_receipt',
] as const satisfies readonly (keyof Deal)[];

export type StoredCommission = Omit<DealCommission, 'action' | 'db_id' | 'contact'> & {
  db_id: number;
  contact_id: string;
};
export type StoredProfile = Omit<
  DealSearchProfile,
  'action' | 'db_id' | 'deal_id' | 'profile_idx' | 'propertyMatch'
> & { db_id: number };

export interface StoredDeal
  extends Stored, Pick<Deal, (typeof plainFields)[number] | (typeof commissionFields)[number] | 'status'> {
  group: number;
  /** Counted within the group. */
  number: number;
  stage: number;
  /** The place among the stage's favourites, from 1; 0 for none. */
  favorite: number;
  /** When it came to its stage and status, from which ones, and the uid of who moved it. */
  moved: { at: string; by: string; stage: number; status: Deal['status'] };
  contact_id: number | null;
  /** The uid of who is responsible; empty for nobody. */
  user: string;
  profile: StoredProfile[];
  commissions: StoredCommission[];
  participants: Pick<DealParticipant, 'participant_id' | 'participant_type' | 'type'>[];
  properties_presented: Omit<PresentedProperty, 'action' | 'photo'>[];
  links: { type: DealLinkType; deal_id: number }[];
  /** What the configurable fields hold, by field. */
  values: Record<string, unknown>;
  /** The last key that one of its profiles or commissions was given. */
  last_entry: number;
  created_at: string;
  updated_at: string;
}

/** Clients know a commission by a key of its own; the deal's key stands in it. */
const ENTRIES = 10_000;
export const commissionKey = (deal: number, entry: number): number => deal * ENTRIES + entry;
export const dealOfCommission = (key: number): number => Math.floor(key / ENTRIES);

/** Behind every favourite. */
const NO_FAVORITE = 1000;
export const rankOf = ({ favorite }: Pick<StoredDeal, 'favorite'>): number => favorite || NO_FAVORITE;

export const dealRecords = openOnce<StoredDeal>({
  name: 'deal',
  columns: {
    group: (deal) => deal.group,
    number: (deal) => deal.number,
    stage: (deal) => deal.stage,
    status: (deal) => deal.status,
    interest: (deal) => deal.interest,
    rank: rankOf,
    value: (deal) => deal.value,
    /** What has moved last stands first. */
    moved: (deal) => -Date.parse(deal.moved.at),
    touched: (deal) => -Date.parse(deal.updated_at),
    closed: (deal) => deal.date_close,
    user: (deal) => deal.user,
    contact: (deal) => deal.contact_id ?? 0,
    participants: (deal) => deal.participants.map((participant) => String(participant.participant_id)),
    presented: (deal) => deal.properties_presented.map((property) => String(property.property_id)),
    wants: (deal) => deal.profile.length,
  },
  orders: [
    ['group', 'status', 'stage', 'rank', 'moved'],
    ['group', 'number'],
    ['contact'],
    ['touched'],
    ['status', 'closed'],
  ],
  words: (deal) => [deal.title, deal.description, String(deal.number)],
});

/** A deal with everything that its maker didn't say. */
export function newDeal(
  given: Partial<StoredDeal> & Pick<StoredDeal, 'group' | 'number' | 'stage'>,
  by: string,
  at = new Date().toISOString(),
): Omit<StoredDeal, keyof Stored> {
  return {
    title: '',
    description: '',
    status: 'in progress',
    date_close: '',
    lost_reason: '',
    lost_comment: '',
    interest: 'buy',
    value: 0,
    entry_value: null,
    monthly_income: null,
    vacation_start: null,
    vacation_end: null,
    guarantee: { guarantor: false, bail: false, surety_bond: false, bond_application: false, credpago: false },
    send_property_match: false,
    send_property_match_by_whatsapp: false,
    commission: 0,
    commission_percent: 0,
    commission_mode_calc: 'agency_commission',
    net_commission: 0,
    generate_financial_income: false,
    generate_gross_receipt: false,
    favorite: 0,
    moved: { at, by, stage: given.stage, status: 'in progress' },
    contact_id: null,
    user: by,
    profile: [],
    commissions: [],
    participants: [],
    properties_presented: [],
    links: [],
    values: {},
    last_entry: 0,
    created_at: at,
    updated_at: at,
    ...given,
  };
}
