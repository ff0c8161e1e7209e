import { fill } from '#core/utils/fill';

/** One condition of a saved filter. */
export interface DealFilterCondition {
  /** "type_of_deal", "users" and "others" stand in every filter; the rest are fields that the server offers. */
  field: string;
  condition: string;
  value: string | number;
  value_type: string;
  /** Only for a field that the agency has added to its deals. */
  field_id?: string;
  /** The period of a date condition; shown, never sent. */
  start_at?: string;
  end_at?: string;
}

/** Conditions that a pipeline group's board applies in one step. */
export interface DealFilter {
  /** Null until the server knows the filter. */
  db_id: number | null;
  name: string;
  /** Only whoever made it sees it. */
  private: boolean;
  pipeline_group_id: string;
  filters: DealFilterCondition[];
}

/** A field that deals can be filtered by. */
export interface DealFilterFieldOption {
  /** A translation key, or the agency's own words. */
  field: string;
  /** The first is the usual one. */
  conditions: string[];
  value_type: 'select' | 'date' | 'currency' | 'number' | 'text';
  /** What can be chosen. */
  values: string[];
  field_id?: string;
}

export function fillDealFilter(filter: Partial<DealFilter> = {}): DealFilter {
  return fill<DealFilter>({ db_id: null, name: '', private: true, pipeline_group_id: '', filters: [] }, filter);
}
