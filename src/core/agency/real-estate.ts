/*
 * Describes an agency's data in two shapes. `RealEstate` is what requests carry, where any field
 * may be absent; `FilledRealEstate` is what `fillRealEstate` makes of it for the form.
 */
import type { PhoneEntry } from '#core/user/user-profile';

export interface LegalEntry {
  name: string;
  value: string;
  /**
   * `legalEntries` keeps 'all' for both types of agency; while the agency's own type is null,
   * nothing but 'all' passes.
   */
  company_type: 'all' | 'legal_entity' | 'individual';
}

/** The agency's names, contact data and regional settings. */
export interface RealEstate {
  company_type?: 'legal_entity' | 'individual';
  trade_mark?: string;
  company_name?: string;
  legal_information?: LegalEntry[];
  email?: string[];
  phone?: PhoneEntry[];
  /** The domain alone, without "https://". */
  site?: string;
  social_networks?: { name: string; account: string }[];
  zip_code?: string;
  address?: string;
  address_complement?: string;
  neighborhood?: string;
  city?: string;
  state?: string;
  country?: string;
  latitude?: number;
  longitude?: number;
  open_at?: string;
  closed_at?: string;
  description?: string;
  logotype_image_url?: string;
  regional_settings?: { language: string; currency: string; country: string };
  /** Added by the server in its replies. */
  database?: string;
  cities?: string[];
  users?: { uid: string; email: string; fullname: string; function?: string; profile_image_url?: string }[];
}

/**
 * Three omitted fields, `database`, `cities` and `users`, stay out of the form. The other four
 * return below with null for "not set", since a text's '' would not fit them.
 */
export type FilledRealEstate = Required<
  Omit<RealEstate, 'company_type' | 'latitude' | 'longitude' | 'regional_settings' | 'database' | 'cities' | 'users'>
> & {
  company_type: 'legal_entity' | 'individual' | null;
  latitude: number | null;
  longitude: number | null;
  /** Null until the agency has chosen them. */
  regional_settings: { language: string; currency: string; country: string } | null;
};
