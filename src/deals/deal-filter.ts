import { fill } from '#core/utils/fill';

export interface DealFilterCondition {
  /** "type_of_deal", "users" and "others" are part of every filter. Other fields come from the server. */
  field: string;
  condition: string;
  value: string | number;
  value_type: string;
  /** Only for the agency's own fields. */
  field_id?: string;
  /** The period of a date condition. It is shown, but not sent. */
  start_at?: string;
  end_at?: string;
}

const MANDATORY = ['type_of_deal', 'users', 'others'];

/** Whether the condition is part of every filter. The agency's own fields may have the same names. */
export const isMandatory = ({ field, field_id }: Pick<DealFilterCondition, 'field' | 'field_id'>): boolean =>
  !field_id && MANDATORY.includes(field);

/** A saved filter of a pipeline group's board. */
export interface DealFilter {
  /** Null until the server knows the filter. */
  db_id: number | null;
  name: string;
  /** Whether only the user who created the filter can see it. */
  private: boolean;
  pipeline_group_id: string;
  filters: DealFilterCondition[];
}

/** A field that deals can be filtered by. */
export interface DealFilterFieldOption {
  /** A translation key, or the name of the agency's own field. */
  field: string;
  /** The first condition is the default. */
  conditions: string[];
  value_type: 'select' | 'date' | 'currency' | 'number' | 'text';
  /** The options of a "select" field. */
  values: string[];
  field_id?: string;
}

export function fillDealFilter(filter: Partial<DealFilter> = {}): DealFilter {
  return fill<DealFilter>({ db_id: null, name: '', private: true, pipeline_group_id: '', filters: [] }, filter);
}
