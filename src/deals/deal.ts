import type { Contact, EntryAction } from '#contacts/contact';
import type { FieldGroups } from '#core/fields/custom-field';
import { fill } from '#core/utils/fill';
import type { DealInterest, DealStatusText } from './deal-enums';
import type { DealSearchProfile } from './deal-search-profile';
import type { Pipeline, PipelineGroup } from './pipelines/pipeline';

export interface DealUser {
  /** The user's uid. */
  db_id: string;
  name: string;
  image_url?: string | null;
  /** Set to a uid to make that user the manager of the deal's contact as well. */
  contact_manager?: string;
}

export interface DealContact {
  db_id: string;
  /** Empty if the user may not see the contact. */
  name: string;
  image_url?: string | null;
  contact_type: string;
  code?: string;
}

export type DealGuarantee = Record<'guarantor' | 'bail' | 'surety_bond' | 'bond_application' | 'credpago', boolean>;

/** The base of the commission split: the agency's commission, or the whole value of the deal. */
export const commissionModes = ['agency_commission', 'incorporators'] as const;
type CommissionMode = (typeof commissionModes)[number];

/** One part of a deal's commission. */
export interface DealCommission {
  db_id?: number;
  contact: { db_id: string; code: string; type: string; name: string; profile_image_url: string | null } | null;
  /** The person's role in the deal. */
  function: string;
  /** Percentage of the base, from 0 to 100. */
  percentage: number;
  value: number;
  description: string;
  due_date: string | null;
  /** Whether the commission is booked. Then users can't change its amount and due date here. */
  has_transaction: boolean;
  /** Whether a booked amount still follows the deal's commission, because it isn't paid. */
  is_adjustable?: boolean;
  action?: EntryAction;
}

/** Another contact who takes part in a deal. */
export interface DealParticipant {
  participant_id: string;
  participant_type: string;
  /** The role, as text in the language of the user who chose it. */
  type: string;
  name: string;
  photo: string;
  code: string;
  action?: EntryAction;
}

export interface PresentedProperty {
  date: string;
  property_id: string | number;
  property_code: string;
  property_address: string;
  /** Set by the server, for example "Apto. 31". */
  address_complement?: string;
  property_situation: string;
  /** "in person", or "Site" if the contact has found the property on the agency's site. */
  source: string;
  seen: boolean;
  photo?: string;
  action?: EntryAction;
}

export interface DealVisit {
  calendar_item_db_id: string;
  /** Null if the visit has no property yet. */
  property:
    | ({
        db_id: string;
        code: string;
        address: string;
        address_complement?: string;
        profile_image_url: string | null;
        property_situation: string;
      } & Record<string, unknown>)
    | null;
  like: boolean;
  notLike: boolean;
  date: string;
}

/** Kinds of links between deals. Their translation keys begin with "deal_link_". */
export const dealLinkTypes = ['related', 'depends_on', 'blocks', 'duplicates'] as const;
export type DealLinkType = (typeof dealLinkTypes)[number];

export interface DealLink {
  deal_id: number;
  /** `description_key` and `deal_code` are the parts of the linked deal's code, such as "VND" and "12". */
  description_key: string;
  deal_code: string;
  /** The title. The misspelled name is part of stored records. */
  tiltle: string;
  status: DealStatusText;
  user_name: string;
  user_profile_image_url: string | null;
  action?: EntryAction;
}

/** A contact who may buy, rent or stay, on the way through the stages of a pipeline group. */
export interface Deal {
  /** Null until the server knows the deal. */
  db_id: string | null;
  /** The same key as `db_id`. Lists and cards only have this one. */
  db_key: string;
  /** The deal's number within its group. */
  code: string;
  title: string;
  description: string;
  created_at: string | null;
  /** The last change. In whole deals also a later call, visit, note or message. */
  updated_at: string | null;

  pipeline_group_id: number | null;
  pipeline_group: PipelineGroup | null;
  pipeline_group_key: string;
  pipeline_group_name: string;
  stage: number | string | null;
  stage_name: string;
  /** The stage's position, and the number of stages in the group. */
  stage_position: number;
  stage_count: number;
  /** Whether the deal is shown at the top of its stage. */
  favorite: boolean;
  /** Only sent with a move: the key of the favorite that follows the moved deal. */
  deal_before_id?: string | number;

  status: DealStatusText;
  /** When the deal was won or lost; empty for deals in progress. */
  date_close: string;
  lost_reason: string;
  lost_comment: string;

  contact_id: string | null;
  contact_type: string;
  contact: DealContact | null;
  user: DealUser | null;

  interest: DealInterest;
  value: number;
  /** The first two are only for purchases, the days only for stays. */
  entry_value: number | null;
  monthly_income: number | null;
  vacation_start: string | null;
  vacation_end: string | null;
  guarantee: DealGuarantee;

  commission: number;
  commission_percent: number;
  commission_mode_calc: CommissionMode;
  /** The base of the split without all parts. */
  net_commission: number;
  commissions: DealCommission[];
  generate_financial_income: boolean;
  generate_gross_receipt: boolean;
  /** Set to book the commissions now, instead of when the deal is won. */
  generate_financial_transactions?: boolean;

  profile: DealSearchProfile[];
  participants: DealParticipant[];
  /** Null until the field definitions have been read. */
  fields: FieldGroups | null;

  /** `stagnant` is set if the deal hasn't moved for longer than its stage allows, `stagnant_days` says for how long. */
  stagnant: boolean;
  stagnant_days: number;
  without_activities: boolean;
  activities_scheduled: number;
  activities_overdue: number;
  reserves_expired: number;
  /** Marks on the card, such as "new_home" for new properties that match. */
  flag: string[];
  /** Only set for deals shared by a partner network. */
  network: { name: string; profile_image?: string | null; status?: string } | null;
  /** The agency's own partnership proposal for such a deal. */
  proposal: { status: string } | null;
  visits: DealVisit[];
  properties_presented: PresentedProperty[];
  deals_links: Record<string, DealLink[]>;
  send_property_match: boolean;
  send_property_match_by_whatsapp: boolean;
  /** Set to release the online rental with this save. The contact gets an e-mail. */
  send_for_lease_online: boolean;
}

/** A deal with its contact and the stages of its group. */
export interface DealDetails {
  deal: Deal;
  contact: Contact | null;
  pipelines: Pipeline[];
}

const noGuarantee: DealGuarantee = {
  guarantor: false,
  bail: false,
  surety_bond: false,
  bond_application: false,
  credpago: false,
};

/** Fills missing fields with empty values, so that forms and details find every field. */
export function fillDeal(deal: Partial<Deal> = {}): Deal {
  const filled = fill<Deal>(
    {
      db_id: null,
      db_key: '',
      code: '',
      title: '',
      description: '',
      created_at: null,
      updated_at: null,
      pipeline_group_id: null,
      pipeline_group: null,
      pipeline_group_key: '',
      pipeline_group_name: '',
      stage: null,
      stage_name: '',
      stage_position: 0,
      stage_count: 0,
      favorite: false,
      status: 'in progress',
      date_close: '',
      lost_reason: '',
      lost_comment: '',
      contact_id: null,
      contact_type: '',
      contact: null,
      user: null,
      interest: 'buy',
      value: 0,
      entry_value: 0,
      monthly_income: null,
      vacation_start: null,
      vacation_end: null,
      guarantee: noGuarantee,
      commission: 0,
      commission_percent: 0,
      commission_mode_calc: 'agency_commission',
      net_commission: 0,
      commissions: [],
      generate_financial_income: false,
      generate_gross_receipt: false,
      profile: [],
      participants: [],
      fields: null,
      stagnant: false,
      stagnant_days: 0,
      without_activities: false,
      activities_scheduled: 0,
      activities_overdue: 0,
      reserves_expired: 0,
      flag: [],
      network: null,
      proposal: null,
      visits: [],
      properties_presented: [],
      deals_links: {},
      send_property_match: false,
      send_property_match_by_whatsapp: false,
      send_for_lease_online: false,
    },
    deal,
  );
  return withInterest({ ...filled, guarantee: { ...noGuarantee, ...filled.guarantee } }, filled.interest);
}

/** Changes the interest, and clears the fields that only other interests have. */
export function withInterest(deal: Deal, interest: DealInterest): Deal {
  const changed = { ...deal, interest, entry_value: deal.entry_value ?? 0 };
  return { ...changed, ...ofInterest(changed) };
}

type InterestFields = Pick<Deal, 'entry_value' | 'monthly_income' | 'vacation_start' | 'vacation_end'>;

/** Clears the fields of other interests: only purchases have an entry value and an income, only stays have days. */
export function ofInterest(deal: InterestFields & Pick<Deal, 'interest'>): InterestFields {
  const [buys, stays] = [deal.interest === 'buy', deal.interest === 'vacation_rental'];
  return {
    entry_value: buys ? deal.entry_value : null,
    monthly_income: buys ? deal.monthly_income : null,
    vacation_start: stays ? deal.vacation_start : null,
    vacation_end: stays ? deal.vacation_end : null,
  };
}

/** Marks entries of a list for deletion on the server. */
export function markedToGo<T extends { action?: EntryAction }>(
  entries: readonly T[],
  goes: (entry: T) => boolean,
): T[] {
  return entries.map((entry) => (goes(entry) ? { ...entry, action: 'DELETE' } : entry));
}

function settled<T extends { action?: EntryAction }>(entries: readonly T[]): T[] {
  return entries.filter((entry) => entry.action !== 'DELETE').map(({ action: _, ...entry }) => entry as T);
}

/** The record after a successful save: without deleted entries and `action` marks. */
export function settledDeal(deal: Deal): Deal {
  return {
    ...deal,
    profile: settled(deal.profile),
    participants: settled(deal.participants),
    commissions: settled(deal.commissions),
    properties_presented: settled(deal.properties_presented),
    deals_links: Object.fromEntries(Object.entries(deal.deals_links).map(([type, links]) => [type, settled(links)])),
  };
}
