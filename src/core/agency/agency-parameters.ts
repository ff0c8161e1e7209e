import type { RealEstate } from './real-estate';

/** The agency's settings. Areas read the groups that concern them; a group the agency never saved is absent. */
export interface AgencyParameters {
  database?: string;
  /** The user id of the agency's administrator. */
  namespace_administrator?: string;
  real_estate_data?: RealEstate;
  codes?: { code_type: string; auto_generate: boolean }[];
  [group: string]: unknown;
}
