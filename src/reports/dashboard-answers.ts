import type { Day } from '#core/dates/day';
import type { PhoneEntry } from '#core/user/user-profile';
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
  /** The site's domain, where the agency has named one. */
  site?: string;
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

/** What the deals of one month came to, in the agency's currency. */
export interface UserBilling {
  /** Its first day. */
  month: Day;
  total_sale: number;
  total_rent: number;
  /** Of the running month: what was won, and what stands in the last stage of a pipeline. */
  month_prevision: number;
  total_commission: number;
  new_deals: number;
}

/** A media source's part of the contacts and leads; those who have none stand under an empty name. */
export interface MediaSourceReportEntry {
  media_source: string;
  color: string;
  percentage: number;
  count: number;
}

export type MediaSourceReport = Record<'month' | 'year' | 'general', MediaSourceReportEntry[]>;

export interface BirthdayContact {
  db_id: string;
  code: string;
  type: string;
  name: string;
  profile_image_url: string | null;
  birthday: Day;
  phones: PhoneEntry[];
}

/** What Kavori has to tell its users: a picture, or a title with a text. */
export interface KavoriNews {
  banner_image_url: string;
  banner_title: string;
  banner_color: string;
  title: string;
  /** HTML. */
  description: string;
}
