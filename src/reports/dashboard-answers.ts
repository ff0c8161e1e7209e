import type { Day } from '#core/dates/day';
import type { PhoneEntry } from '#core/user/user-profile';
import type { CoverPhoto } from '#properties/property';

/** How many properties are for sale and for rent. */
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
  /** Null while the agency has no site, otherwise for the last few weeks. */
  analytics: { weeks: number; page_views: number; contacts: number; simulated: boolean } | null;
  properties_most_seen: SeenProperty[];
  /** The domain of the agency's site, if it has one. */
  site?: string;
}

/** A new property that a contact may be looking for. */
export interface PropertyMatch {
  property: SeenProperty & { neighborhood: string };
  contact: { db_id: string; code: string; type: string; name: string; profile_image_url: string | null };
  /** The deal in which the contact is looking. Not all services name it. */
  deal?: { db_id: string; code: string; title: string };
}

/** The user's access to the online training. The service needs a moment to register them. */
export interface TrainingAccess {
  ready_at: string;
  simulated: boolean;
}

/** The deals of one month, with amounts in the agency's currency. */
export interface UserBilling {
  /** The first day of the month. Not all services name it. */
  month?: Day;
  total_sale: number;
  total_rent: number;
  /** Expected for the current month: deals that are won or stand in the last stage of their pipeline. */
  month_prevision: number;
  total_commission: number;
  new_deals: number;
}

/** The share of one media source. Contacts without a source stand under an empty name. */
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

/** A piece of product news: a picture, or a title with a text. */
export interface KavoriNews {
  banner_image_url: string;
  banner_title: string;
  banner_color: string;
  title: string;
  /** HTML. */
  description: string;
}
