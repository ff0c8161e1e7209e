import { fill } from '#core/utils/fill';
import type { FieldGroups, CustomFieldValue } from '#core/fields/custom-field';
import type { OfflineDocument } from '#core/offline/offline-document';
import type { PhoneEntry } from '#core/user/user-profile';
import type { PropertyFeature, PropertyFeatureGroups } from '#settings/property-feature';
import type { PropertyFinality } from '#settings/property-type';

export type PropertyStatus = 'available' | 'solded' | 'rented' | 'reserved' | 'with_proposal' | 'pending';
/** Of the construction; empty when it plays no part. */
export type PropertyStage = '' | 'pre_launch' | 'launch' | 'in_construction' | 'ready';
type SunPosition = 'none' | 'north face' | 'south face' | 'east face' | 'west face';

/** An owner and the share of the property, in percent. */
export interface OwnerShare {
  /** Null while the row has no contact. */
  id: string | number | null;
  type: string;
  code: string;
  name: string;
  db_key?: string;
  rate: string;
  percentage: number | string;
  /** These come from the server. */
  profile_image_url?: string | null;
  email?: string;
  phone?: PhoneEntry | null;
  action?: string;
}

export type PropertyLinkType =
  'realtor' | 'listing broker' | 'photographer' | 'indicator' | 'property inspector' | 'janitor' | 'condo manager';

/** A contact, or a user of the agency, with a part in the property. */
export interface PropertyContactLink {
  contact_id: string | number | null;
  /** "person", "organization" or "user"; empty while the row has no contact. */
  contact_type: string;
  contact_code?: string;
  /** Of a user. */
  email?: string;
  name: string;
  profile_image_url?: string | null;
  link_type: PropertyLinkType | '';
}

export interface PropertyPhoto {
  /** While the photo waits on the device, the key of its place in the queue. */
  db_id?: string | number;
  url: string;
  image_key?: string;
  image_name: string;
  position: number;
  description: string;
  category: string;
  private: boolean;
  /**
   * Given by the sender, so that an upload whose reply was lost can be repeated, and a copied photo can be changed
   * before its own key is known here.
   */
  upload_id?: string;
  /** What the next save does with it; "CLONE" copies the photo of another property. */
  action?: 'POST' | 'PUT' | 'DELETE' | 'CLONE';
}

/** A photo that waits on the device until the server knows its property. */
export interface QueuedPropertyPhoto extends Omit<PropertyPhoto, 'private' | 'db_id'> {
  _id: string;
  /** The property's key on the device. */
  property_id: string;
  property_code?: string;
  property_db_id?: number;
  /** It is to become that cover. */
  cover_photo?: boolean;
  cover_photo_private?: boolean;
  private?: boolean;
}

export interface PropertyMultimedia {
  db_id?: string | number;
  category: 'videos' | 'virtual_tour';
  url: string;
  position: number;
  private?: boolean;
  description?: string;
  action?: 'POST' | 'PUT' | 'DELETE';
}

/** A chosen photo; a property without one has an empty address. */
export interface CoverPhoto {
  db_id?: string | number;
  /** The photo's own, where its key may not be known yet. */
  upload_id?: string;
  url: string;
}

/** A time in which nobody can have the property. */
export interface UnavailablePeriod {
  initial_date: string;
  final_date: string;
  /** Set by the server where a stay, or a reserve for one, takes the time. */
  taken?: boolean;
}

export interface ListingBroker {
  db_id: string;
  type: 'user';
  name: string;
  profile_image_url: string | null;
}

export interface Range {
  min: number;
  max: number;
}

export type PropertyMeasure = 'area' | 'useful_area' | 'lot_area' | 'bedroom' | 'suite' | 'bathroom' | 'garage';

/** How many units a building has, in all and by status. */
export type UnitCounts = Record<PropertyStatus | 'inactive' | 'total', number>;

/** A home, a shop, a piece of land; or a whole building, whose units are properties of their own. */
export interface Property extends Partial<Pick<OfflineDocument, '_id' | '_rev' | 'action' | 'last_updated_at'>> {
  /** "0" until the server knows the property. */
  db_id: string;
  /** The short number that users see; "0" until the server has given one. */
  code: string;
  /** The code as the form has it; only where people choose codes themselves. */
  new_code: string;
  alternative_code: string;
  key_id: string;
  database: string;
  /** The agency in a partner network that the property belongs to. */
  member_database: string | null;
  active: boolean;
  status: PropertyStatus;
  stage: PropertyStage;
  send_owner_property_review: boolean;
  available_digital_real_estate: boolean;

  building: boolean;
  building_name: string;
  building_id: number | null;
  building_code: string | null;
  /** The unit that a new building is made from. */
  property_base?: string;
  finality: PropertyFinality | '';
  property_type: string;
  /** The unit of all areas, such as "M²". */
  measure_type: string;
  area: number | null;
  useful_area: number | null;
  lot_area: number | null;
  property_dimension: string;
  bedroom: number | null;
  suite: number | null;
  bathroom: number | null;
  garage: number | null;
  /** The year. */
  built: number | null;
  sun_position: SunPosition;
  /** From the least to the most among a building's units. */
  building_details: Partial<Record<PropertyMeasure, Range>> | null;
  building_parameters: UnitCounts | null;

  address: string;
  address_complement: string;
  property_block: string;
  property_unity: string;
  neighborhood: string;
  city: string;
  state: string;
  zipcode: string;
  country: string;
  /** Both 0 while nobody knows the place. */
  latitude: number;
  longitude: number;

  sale_value: number | null;
  rental_value: number | null;
  /** Of its papers, such as "with_deed". */
  property_situation: string;
  vacation_rental: boolean;
  vacation_rental_guests: number | null;
  vacation_charge_additional_guests: number | null;
  vacation_additional_value_guest: number | null;
  service_fee: number | null;
  house_rules: string;
  visit_only_realtor: boolean;
  visit_time: string;

  description: string;
  site_title: string;
  site_description: string;
  site_meta_description: string;
  /** The whole address on the agency's site, without its scheme. */
  site_url: string;
  site_publish: boolean;
  site_publish_price: boolean;
  url_share: string;
  site_url_member: string | null;
  member_register_code: string | null;
  building_site_url: string | null;
  site_highlights_section: boolean;

  owners: OwnerShare[];
  links: PropertyContactLink[];
  nearby: string[];
  /** The chosen ones by category. */
  features: PropertyFeatureGroups;
  /** Null until the definitions have been read. */
  fields: FieldGroups | null;
  property_calendar: UnavailablePeriod[];
  /** By category. */
  photos: Record<string, PropertyPhoto[]>;
  photos_count: number;
  cover_photo: CoverPhoto | null;
  cover_photo_private: CoverPhoto | null;
  /** The cover's address, as lists of several kinds of records name it. */
  image_url: string | null;
  profile_image_url: string | null;
  multimidias: PropertyMultimedia[];
  listing_brokers: ListingBroker[];
  /** Of a property that a partner network shares. */
  network: { name: string; profile_image?: string; status?: string } | null;
  proposal: { status: string } | null;
  /** How far a deal has come with it, in the lists of that deal. */
  deal_stage?: string;
  /** A lease runs, also where the home has been sold meanwhile. Lists don't tell it. */
  is_let?: boolean;
  /** What the user's rules keep back: it comes empty, and can't be written. */
  withheld?: { address: boolean; owners: boolean };
  created_at?: string;
  updated_at?: string | number;
}

/** What is known of a property before it has been read; what isn't known is empty. */
export type PropertyKeys = Pick<Property, '_id' | 'db_id' | 'code' | 'database' | 'member_database'>;

/** A property as the server takes it: fields, features and photos in flat lists. */
export type SentProperty = Omit<Partial<Property>, 'fields' | 'features' | 'photos'> & {
  field_values?: CustomFieldValue[];
  features_values?: Pick<PropertyFeature, 'db_id' | 'name'>[];
  photos?: PropertyPhoto[];
};

/** An available property that nobody has touched for so many days is out of date. */
export const REVIEW_DAYS = 90;

const empty: Property = {
  db_id: '0',
  code: '0',
  new_code: '',
  alternative_code: '',
  key_id: '',
  database: '',
  member_database: null,
  active: true,
  status: 'available',
  stage: '',
  send_owner_property_review: false,
  available_digital_real_estate: false,
  building: false,
  building_name: '',
  building_id: null,
  building_code: null,
  finality: '',
  property_type: '',
  measure_type: 'M²',
  area: null,
  useful_area: null,
  lot_area: null,
  property_dimension: '',
  bedroom: null,
  suite: null,
  bathroom: null,
  garage: null,
  built: null,
  sun_position: 'none',
  building_details: null,
  building_parameters: null,
  address: '',
  address_complement: '',
  property_block: '',
  property_unity: '',
  neighborhood: '',
  city: '',
  state: '',
  zipcode: '',
  country: 'Brasil',
  latitude: 0,
  longitude: 0,
  sale_value: null,
  rental_value: null,
  property_situation: '',
  vacation_rental: false,
  vacation_rental_guests: null,
  vacation_charge_additional_guests: null,
  vacation_additional_value_guest: null,
  service_fee: null,
  house_rules: '',
  visit_only_realtor: false,
  visit_time: '',
  description: '',
  site_title: '',
  site_description: '',
  site_meta_description: '',
  site_url: '',
  site_publish: false,
  site_publish_price: true,
  url_share: '',
  site_url_member: null,
  member_register_code: null,
  building_site_url: null,
  site_highlights_section: false,
  owners: [],
  links: [],
  nearby: [],
  features: {},
  fields: null,
  property_calendar: [],
  photos: {},
  photos_count: 0,
  cover_photo: null,
  cover_photo_private: null,
  image_url: null,
  profile_image_url: null,
  multimidias: [],
  listing_brokers: [],
  network: null,
  proposal: null,
};

/** Fills what a record doesn't say, so that forms and details find every field. */
export function fillProperty(given: Partial<Property> = {}): Property {
  return fill<Property>(structuredClone(empty), given);
}

/** Whether the server knows the record by this key. A record that waits on the device has "0". */
export function isValidDbId(id: string | number | null | undefined): boolean {
  return !!id && id !== '0';
}
