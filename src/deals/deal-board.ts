import type { Deal, DealUser } from './deal';
import type { DealInterest } from './deal-enums';

/** The deals of one stage, page by page. */
export interface StageDeals {
  /** Favourites first, in the order that people gave them. */
  deals: Deal[];
  /** Asks for this stage's next page and no other's; empty at its end. */
  cursor: string;
  /** Over all pages: how many there are, and what they are worth. */
  count: number;
  total: number;
}

/**
 * What the board reads: a stage's deals under the stage's key. A search also finds deals of other
 * groups, which stand under "other_deals". With a stage's cursor it holds that stage alone.
 */
export type DealsGroup = Record<string, StageDeals>;

export const OTHER_DEALS = 'other_deals';

/** What a board's filter says; it may hold the criteria of a search profile besides. */
export interface DealBoardFilter {
  pipeline_group_id?: string;
  deal_type?: 'all' | DealInterest;
  /** "all" means those in progress. */
  deal_status?: 'all' | 'win' | 'lost' | 'stagnant' | 'out_of_date';
  /** A uid, "all" or "without_user". */
  user_id?: string | null;
  /** The key of a saved filter. */
  filter_id?: string;
  property_in?: 'all' | 'presented' | 'visited' | 'reserved';
  property_id?: string;
  only_new_properties?: boolean;
}

/** What the board searches for instead, whatever the deals' status. */
export interface DealBoardSearch {
  pipeline_group_id?: string;
  /** Words of the title, the description or the code. */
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

/** Where a search goes on. */
export interface DealCursor {
  cursor?: string;
  cursor_current_page?: number;
}

/** Whose deals, or which ones; nothing finds all that the user may see. */
export interface DealQuery {
  contact_id?: string;
  contact_type?: string;
  status?: 'all' | 'in progress' | 'win' | 'lost';
  pipeline_type?: string;
  /** Also those in which the contact only takes part. */
  with_participant?: boolean;
  search_text?: string;
}

/** A stage's part of the deals in progress, in percent. */
export interface PipelineStageSummary {
  stage: string;
  percentage: number;
  count: number;
}

/** A user's place among the others is told by how many deals they have won. */
export interface RankedUser extends DealUser {
  total: number;
  /** What these deals were worth. */
  value: number;
}
