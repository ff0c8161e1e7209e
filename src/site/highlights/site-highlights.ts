import type { AccessLevel } from '#core/user/user-rules';
import type { Property } from '#properties/property';
import type { SiteConfiguration } from '../home/site-configuration';

/** A place for a property on the home page. The site fills empty ones automatically. */
export interface HighlightSlot {
  property: Property | null;
}

export interface SiteHighlightSection {
  properties: HighlightSlot[];
}

export interface SiteHighlights {
  /** The banner only has places if `search_type` is "banner". */
  sitePages: Pick<SiteConfiguration, 'search_type'> & { banner: SiteHighlightSection };
  /** By section name, in the order of the home page. */
  sections: Record<string, { db_id: number; highlight: SiteHighlightSection }>;
  /** "true" or "admin" for users who may change the places. */
  accessLevel?: AccessLevel;
}

/** Moves a property to another place. Positions start at 1. */
export interface HighlightReorder {
  /** "banner", or the section's key. */
  section_id: string | number;
  banner: boolean;
  property_id: number;
  before_position: number;
  current_position: number;
}
