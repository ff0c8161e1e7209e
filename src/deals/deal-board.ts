import type { Deal, DealUser } from './deal';
import type { DealInterest } from './deal-enums';

/** One page of a stage's deals. */
export interface StageDeals {
  /** Favorites first, in the order set by the users. */
  deals: Deal[];
  /** The cursor for the next page of this stage; empty on the last one. */
  cursor: string;
  /** `count` and `total` (the sum of the values) include all pages. */
  count: number;
  total: number;
}

/**
 * The stages' first pages, by the stage's key. Searches put deals of other groups under "other_deals". For a stage's
 * cursor, the reply has only that stage.
 */
export type DealsGroup = Record<string, StageDeals>;

export const OTHER_DEALS = 'other_deals';

/** The board's filter, which may include the criteria of a search profile. */
export interface DealBoardFilter {
  pipeline_group_id?: string;
  deal_type?: 'all' | DealInterest;
  /** "all" means deals in progress. */
  deal_status?: 'all' | 'win' | 'lost' | 'stagnant' | 'out_of_date';
  /** A uid, "all" or "without_user". */
  user_id?: string | null;
  /** The key of a saved filter. */
  filter_id?: string;
  property_in?: 'all' | 'presented' | 'visited' | 'reserved';
  property_id?: string;
  only_new_properties?: boolean;
}

/** A search on the board, which replaces the filter and finds deals of any status. */
export interface DealBoardSearch {
  pipeline_group_id?: string;
  /** Words of the title or the description, or a deal's code. */
  search_text?: string;
  contact_id?: string;
  contact_type?: string;
  /** The code of a reserve or proposal. */
  reserve_code?: string;
}

export interface FoundDeals {
  deals: Deal[];
  cursor: string;
  count: number;
}

export interface DealCursor {
  cursor?: string;
  cursor_current_page?: number;
}

/** Conditions of a deal search. Without any, it finds all deals that the user may see. */
export interface DealQuery {
  contact_id?: string;
  contact_type?: string;
  status?: 'all' | 'in progress' | 'win' | 'lost';
  pipeline_type?: string;
  /** Whether to include deals in which the contact is only a participant. */
  with_participant?: boolean;
  search_text?: string;
}

/** The share of the deals in progress that are in a stage, in percent. */
export interface PipelineStageSummary {
  stage: string;
  percentage: number;
  count: number;
}

/** A user in the ranking by won deals. */
export interface RankedUser extends DealUser {
  total: number;
  /** The sum of the deals' values. */
  value: number;
}
