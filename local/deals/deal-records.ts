import type { Deal, DealCommission, DealLinkType, DealParticipant, PresentedProperty } from '#deals/deal';
import type { DealSearchProfile } from '#deals/deal-search-profile';
import type { Stored } from '#local/store/collection';
import { fieldNames } from '#local/store/field-names';
import { openOnce } from '#local/store/open-once';

/** Fields that the services set themselves, or that clients change by special rules. */
type RuledField =
  | 'activities_overdue'
  | 'activities_scheduled'
  | 'code'
  | 'commissions'
  | 'contact'
  | 'contact_id'
  | 'contact_type'
  | 'created_at'
  | 'db_id'
  | 'db_key'
  | 'deal_before_id'
  | 'deals_links'
  | 'favorite'
  | 'fields'
  | 'flag'
  | 'generate_financial_transactions'
  | 'network'
  | 'participants'
  | 'pipeline_group'
  | 'pipeline_group_id'
  | 'pipeline_group_key'
  | 'pipeline_group_name'
  | 'profile'
  | 'properties_presented'
  | 'proposal'
  | 'reserves_expired'
  | 'send_for_lease_online'
  | 'stage'
  | 'stage_count'
  | 'stage_name'
  | 'stage_position'
  | 'stagnant'
  | 'stagnant_days'
  | 'status'
  | 'updated_at'
  | 'user'
  | 'visits'
  | 'without_activities';

/** Fields that are stored as sent. A new field of `Deal` doesn't compile until it is here or above. */
export const plainFields = fieldNames<Exclude<keyof Deal, RuledField | (typeof commissionFields)[number]>>({
  title: true,
  description: true,
  date_close: true,
  lost_reason: true,
  lost_comment: true,
  interest: true,
  value: true,
  entry_value: true,
  monthly_income: true,
  vacation_start: true,
  vacation_end: true,
  guarantee: true,
  send_property_match: true,
  send_property_match_by_whatsapp: true,
});

/** Fields that only users with the right to split commissions may change. */
export const commissionFields = [
  'commission',
  'commission_percent',
  'commission_mode_calc',
  'net_commission',
  'generate_financial_income',
  'generate_gross_receipt',
] as const satisfies readonly (keyof Deal)[];

export type StoredCommission = Omit<DealCommission, 'action' | 'db_id' | 'contact' | 'is_adjustable'> & {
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
  /** The deal's number within its group. */
  number: number;
  stage: number;
  /** The position among the stage's favorites, from 1; 0 if it is none. */
  favorite: number;
  /** The last change of stage or status: when, by whom (uid), and the former values. */
  moved: { at: string; by: string; stage: number; status: Deal['status'] };
  contact_id: number | null;
  /** The uid of the responsible user, or an empty text. */
  user: string;
  profile: StoredProfile[];
  commissions: StoredCommission[];
  participants: Pick<DealParticipant, 'participant_id' | 'participant_type' | 'type'>[];
  properties_presented: Omit<PresentedProperty, 'action' | 'address_complement' | 'photo'>[];
  links: { type: DealLinkType; deal_id: number }[];
  /** Values of the configurable fields, by field key. */
  values: Record<string, unknown>;
  /** The last key given to a profile or commission of this deal. */
  last_entry: number;
  created_at: string;
  updated_at: string;
}

/** Clients need unique keys for commissions, so they are made from the deal's key and the entry's. */
const ENTRIES = 10_000;
export const commissionKey = (deal: number, entry: number): number => deal * ENTRIES + entry;
export const dealOfCommission = (key: number): number => Math.floor(key / ENTRIES);

/** Sorts deals that are no favorites after all that are. */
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
    /** Negative, so that the deals that moved last come first. */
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

/** Fills the missing fields of a new deal. */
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
