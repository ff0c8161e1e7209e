import type { CoverPhoto } from '#properties/property';

/** How many properties are offered. */
export interface PropertiesByStatus {
  sale: number;
  rent: number;
  vacation_rental: number;
}

export interface SeenProperty {
  code: string;
  db_id: string;
  address: string;
  sale_value: number | null;
  rental_value: number | null;
  cover_photo: CoverPhoto | null;
}

/** What visitors do on the agency's site. */
export interface SiteAnalytics {
  /** Nothing while the agency has no site; of the last weeks otherwise. */
  analytics: { weeks: number; page_views: number; contacts: number; simulated: boolean } | null;
  properties_most_seen: SeenProperty[];
}

/** A new property that a contact may be looking for. */
export interface PropertyMatch {
  property: SeenProperty & { neighborhood: string };
  contact: { db_id: string; code: string; type: string; name: string; profile_image_url: string | null };
  deal: { db_id: string; code: string; title: string };
}

/** The access to the online training, which is ready a little after somebody has asked for it. */
export interface TrainingAccess {
  ready_at: string;
  simulated: boolean;
}
