import type { AccessLevel } from '#core/user/user-rules';
import type { Property } from '#properties/property';
import type { SiteConfiguration } from '../home/site-configuration';

/** A place for a property on the home page. The site fills an empty one by itself. */
export interface HighlightSlot {
  property: Property | null;
}

export interface SiteHighlightSection {
  properties: HighlightSlot[];
}

export interface SiteHighlights {
  /** The banner has places only while the site searches by it. */
  sitePages: Pick<SiteConfiguration, 'search_type'> & { banner: SiteHighlightSection };
  /** By the sections' names, in the order of the home page. */
  sections: Record<string, { db_id: number; highlight: SiteHighlightSection }>;
  /** "true" or "admin" for those who may change the places. */
  accessLevel?: AccessLevel;
}

/** A property that goes to another place; places count from 1. */
export interface HighlightReorder {
  /** "banner", or the section's key. */
  section_id: string | number;
  banner: boolean;
  property_id: number;
  before_position: number;
  current_position: number;
}
