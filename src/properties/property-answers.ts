import type { AccessLevel } from '#core/user/user-rules';
import type { Property, PropertyStatus } from './property';

/** The properties that a partner shares, for a list or a search. */
export interface NetworkPropertyGroup {
  name: string;
  count: number;
  /** The partner's database, for requests of further pages. */
  database: string;
  cursor: string;
  cursor_current_page?: number;
  properties: Property[];
}

/** One page of properties. */
export interface PropertyListResult {
  properties: Property[];
  /** The cursor of the next page; empty on the last one. */
  cursor: string;
  count: number;
  /** The number of properties that await a review, and of those with changes by their owners. Missing in searches. */
  count_pending?: number;
  count_review?: number;
  /** The agency to which the properties belong. */
  database: string;
  networks: NetworkPropertyGroup[];
  /** Set when these are the device's copies, because the server didn't reply. */
  fromDevice?: true;
}

export interface PropertyCursor {
  cursor?: string;
  /** Pages received so far. */
  cursor_current_page?: number;
}

/** Suggestions for a typed text, by field, and the types of all properties that can be searched. */
export type PropertySuggestions = Record<'address' | 'neighborhood' | 'city' | 'building', string[]> & {
  property_type?: string[];
};

/** The number of properties that were listed in a month: {month: "2026-03", count: 4}. */
export interface ListedInMonth {
  month: string;
  count: number;
}

export interface PropertyMeasureUnit {
  /** The value of `Property.measure_type`: "M²". */
  initials: string;
  name: string;
}

export interface BuildingName {
  db_id: string;
  code: string;
  name: string;
}

/** The property that already exists at an address, and whether the user may open it. */
export interface PropertyAtAddress {
  property?: Property & { listing_broker: { db_id: string } | null };
  has_permission?: boolean;
}

export interface StatusCount {
  status: PropertyStatus | 'inactive';
  count: number;
}

/** The rows of a report. */
export interface ReportTable {
  source: string;
  title: string;
  grouped: boolean;
  labels: { name: string; value_type: string }[];
  values: { items: unknown[][] };
}

/** A unit without photos, links and custom fields, but with the user's access level. */
export type BuildingUnit = Property & { access_level: AccessLevel };

/** A building's units by block, with their income. */
export interface SalesMirror {
  units_status: StatusCount[];
  units_grouped: { property_block: string; units_status: StatusCount[]; total: number; properties: BuildingUnit[] }[];
  sale_preview_income: number;
  sale_income: number;
  rent_preview_income: number;
  rent_income: number;
  proposals_sale: ReportTable;
  proposals_rent: ReportTable;
}

/** The settings for copies of a property, or for a building's units. */
export interface PropertyCloneSettings {
  cloning_type: string;
  /** "vertical" for units on floors. Others are numbered in one row. */
  availability?: string;
  property_block?: string;
  /** The word before each unit's number: "Apto.". */
  complement: string;
  unit_per_floor: number | string;
  floor_quantity: number | string;
  start_from_number: number | string;
  send_property_review: boolean;
  is_building: boolean;
  property_id?: string;
  property_db_id: string | number;
  property_code: string;
}

/** A contact who visited the property, with their opinion. */
export interface PropertyVisitContact {
  name: string;
  profile_image_url: string | null;
  /** Null when unknown. */
  visit_liked: boolean | null;
  last_visit: string;
  tags?: string[];
  contact_type: string;
  code: string;
}

/** Weekly views on the agency's site and on portals, the latest last. */
export interface ViewsGraph {
  labels: string[];
  site_views: number[];
  advert_views: number[];
  site_contacts: number;
  simulated?: boolean;
}

export interface PropertyVisits {
  property_visits: number;
  likes: number;
  contacts: PropertyVisitContact[];
  graph?: ViewsGraph;
}

/** The deals of a property, and the contacts to whom it was shown. */
export interface PropertyDealStatistics {
  deals: {
    db_key: string;
    title: string;
    status: 'win' | 'lost' | 'in progress';
    stage_position: number;
    deal_pipeline_group_name: string;
    deal_stage: string;
    value: number;
    created_at: string;
  }[];
  contacts: {
    name: string;
    profile_image_url: string | null;
    date: string | null;
    contact_type: string;
    code: string;
  }[];
}

/** An entry in a property's calendar, such as a reserve or a visit. */
export interface PropertyCalendarItem {
  db_id: string;
  calendar_item_type: string;
  /** Instants as ISO texts. */
  initial_date: string;
  final_date: string;
  [more: string]: unknown;
}

/** The average prices per unit of area in the property's neighborhood; 0 without other properties. */
export interface RegionValues {
  sale: number;
  rental: number;
}
