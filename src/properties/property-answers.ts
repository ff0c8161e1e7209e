import type { AccessLevel } from '#core/user/user-rules';
import type { Property, PropertyStatus } from './property';

/** What a partner network has for a list or a search. */
export interface NetworkPropertyGroup {
  name: string;
  count: number;
  /** The agency that shares these, which further pages are asked from. */
  database: string;
  cursor: string;
  cursor_current_page?: number;
  properties: Property[];
}

/** One page of properties. */
export interface PropertyListResult {
  properties: Property[];
  /** Where the list goes on; empty at its end. */
  cursor: string;
  count: number;
  /** How many wait for a review, and how many have changes from their owners. Searches don't tell. */
  count_pending?: number;
  count_review?: number;
  /** The agency that answered. */
  database: string;
  networks: NetworkPropertyGroup[];
  /** No answer came, and these are the ones that the device keeps. */
  fromDevice?: true;
}

export interface PropertyCursor {
  cursor?: string;
  /** Pages received so far. */
  cursor_current_page?: number;
}

/** Texts that a typed beginning may stand for, by the field that they are found in. */
export type PropertySuggestions = Record<'address' | 'neighborhood' | 'city' | 'building', string[]>;

/** How many properties were listed in a month, the earliest first: {month: "2026-03", count: 4}. */
export interface ListedInMonth {
  month: string;
  count: number;
}

export interface PropertyMeasureUnit {
  /** As properties hold it: "M²". */
  initials: string;
  name: string;
}

export interface BuildingName {
  db_id: string;
  code: string;
  name: string;
}

/** The property that stands at an address already, and whether the user may open it. */
export interface PropertyAtAddress {
  property?: Property & { listing_broker: { db_id: string } | null };
  has_permission?: boolean;
}

export interface StatusCount {
  status: PropertyStatus | 'inactive';
  count: number;
}

/** A report's rows, column by column. */
export interface ReportTable {
  source: string;
  title: string;
  grouped: boolean;
  labels: { name: string; value_type: string }[];
  values: { items: unknown[][] };
}

/** A unit without its photos, links and custom fields, and with the user's level on it. */
export type BuildingUnit = Property & { access_level: AccessLevel };

/** A building's units, block by block, and what they bring in. */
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

/** How a property is copied on the server, or a building gets its units. */
export interface PropertyCloneSettings {
  cloning_type: string;
  /** "vertical" has floors; other kinds are one row of units. */
  availability?: string;
  property_block?: string;
  /** Stands before each unit's number: "Apto.". */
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

/** Who came to see the property, and what they thought of it. */
export interface PropertyVisitContact {
  name: string;
  profile_image_url: string | null;
  /** Null while nobody has said it. */
  visit_liked: boolean | null;
  last_visit: string;
  tags: string[];
  contact_type: string;
  code: string;
}

export interface PropertyVisits {
  property_visits: number;
  likes: number;
  contacts: PropertyVisitContact[];
  /** Views by week, the latest last, on the agency's site and on the portals. */
  graph: { labels: string[]; site_views: number[]; advert_views: number[]; site_contacts: number; simulated?: boolean };
}

/** The deals that the property is part of, and the people whom it was shown to. */
export interface PropertyDealStatistics {
  deals: {
    db_key: string;
    title: string;
    status: 'win' | 'lost' | 'in progress';
    stage_position: number;
    /** How many stages its pipeline has. */
    stage_count?: number;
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

/** Something in the calendar that takes the property up, such as a reserve. */
export interface PropertyCalendarItem {
  db_id: string;
  calendar_item_type: string;
  /** Instants. */
  initial_date: string;
  final_date: string;
  [more: string]: unknown;
}

/** What a square metre costs on average in the property's neighborhood; 0 where nothing compares. */
export interface RegionValues {
  sale: number;
  rental: number;
}
