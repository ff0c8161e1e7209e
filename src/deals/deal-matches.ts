import type { Property } from '#properties/property';
import type { Deal } from './deal';
import type { FoundDeals } from './deal-board';

/** The properties that match a search profile: the agency's own, and those of its partner networks. */
export interface PropertiesMatchResult {
  properties: Property[];
  cursor: string;
  /** The number of properties on all pages. */
  count_total: number;
  networks: { database: string; cursor: string; properties: Property[] }[];
}

/** The deals that match a property. */
export interface DealsMatchResult extends FoundDeals {
  /** The agency to which the deals belong. */
  database: string;
  networks: { name: string; count: number; deals: Deal[]; cursor: string; database: string }[];
}
