import { fill } from '#core/utils/fill';
import type { FieldGroups, CustomFieldValue } from '#core/fields/custom-field';
import type { OfflineDocument } from '#core/offline/offline-document';
import type { PhoneEntry } from '#core/user/user-profile';
import type { PropertyFeature, PropertyFeatureGroups } from '#settings/property-feature';
import type { PropertyFinality } from '#settings/property-type';
import type { PropertyLinkType } from './property-link-types';

export const propertyStatuses = ['available', 'solded', 'rented', 'reserved', 'with_proposal', 'pending'] as const;
export type PropertyStatus = (typeof propertyStatuses)[number];
/** The stage of construction; empty when not set. */
export type PropertyStage = '' | 'pre_launch' | 'launch' | 'in_construction' | 'ready';
export type SunPosition = 'none' | 'north face' | 'south face' | 'east face' | 'west face';

/** An owner and the share of the property, in percent. */
export interface OwnerShare {
  /** Null while the form's row has no contact. */
  id: string | number | null;
  type: string;
  code: string;
  name: string;
  db_key?: string;
  rate: string;
  percentage: number | string;
  /** Set by the server. */
  profile_image_url?: string | null;
  email?: string;
  phone?: PhoneEntry | null;
  action?: string;
}

/** A contact or user linked to the property. */
export interface PropertyContactLink {
  contact_id: string | number | null;
  /** "person", "organization" or "user"; empty while the form's row has no contact. */
  contact_type: string;
  contact_code?: string;
  /** Only for users. */
  email?: string;
  name: string;
  profile_image_url?: string | null;
  link_type: PropertyLinkType | '';
}

export interface PropertyPhoto {
  /** The server's key; for a queued photo, the queue's key. */
  db_id?: string | number;
  url: string;
  image_key?: string;
  image_name: string;
  position: number;
  description: string;
  category: string;
  private: boolean;
  /**
   * Chosen by the client. With it an upload can be repeated without a duplicate, and a copied photo can be changed before
   * its key is known.
   */
  upload_id?: string;
  /** The action for the next save. "CLONE" copies the photo of another property. */
  action?: 'POST' | 'PUT' | 'DELETE' | 'CLONE';
}

/** A photo in the device's queue, which is uploaded after its property. */
export interface QueuedPropertyPhoto extends Omit<PropertyPhoto, 'private' | 'db_id'> {
  _id: string;
  /** The property's key on the device. */
  property_id: string;
  property_code?: string;
  property_db_id?: number;
  /** Whether it becomes this cover after the upload. */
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

/** The photo chosen as cover. `url` is empty when there is none. */
export interface CoverPhoto {
  db_id?: string | number;
  /** The photo's `upload_id`, for photos whose key may not be known yet. */
  upload_id?: string;
  url: string;
}

/** A period in which the property isn't available. */
export interface UnavailablePeriod {
  initial_date: string;
  final_date: string;
  /** Set by the server for stays and reserves. Other periods were blocked by users. */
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

/** The number of a building's units, by status and in all. */
export type UnitCounts = Record<PropertyStatus | 'inactive' | 'total', number>;

/** A home, a shop, land, or a whole building. The units of a building are separate properties. */
export interface Property extends Partial<Pick<OfflineDocument, '_id' | '_rev' | 'action' | 'last_updated_at'>> {
  /** On the device: the property with the edits that the server has refused. */
  refused?: (Property & OfflineDocument) | null;
  /** "0" until the property has been uploaded. */
  db_id: string;
  /** The code that users see; "0" until the server has set it. */
  code: string;
  /** The code typed in the form, in agencies without automatic codes. */
  new_code: string;
  alternative_code: string;
  key_id: string;
  database: string;
  /** The database of the partner who shares the property. */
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
  /** The `key_id` of the unit from which a new building is created. */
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
  /** The year of completion. */
  built: number | null;
  sun_position: SunPosition;
  /** For buildings: the ranges among their units. */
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
  /** Both 0 when the position is unknown. */
  latitude: number;
  longitude: number;

  sale_value: number | null;
  rental_value: number | null;
  /** The state of its legal documents, such as "with_deed". */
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
  /** The features by category. */
  features: PropertyFeatureGroups;
  /** The custom fields; null until their definitions have been read. */
  fields: FieldGroups | null;
  property_calendar: UnavailablePeriod[];
  /** By category. */
  photos: Record<string, PropertyPhoto[]>;
  photos_count: number;
  cover_photo: CoverPhoto | null;
  cover_photo_private: CoverPhoto | null;
  /** The cover's address, under the names that mixed lists use. */
  image_url: string | null;
  profile_image_url: string | null;
  multimidias: PropertyMultimedia[];
  listing_brokers: ListingBroker[];
  /** Set for properties that a partner network shares. */
  network: { name: string; profile_image?: string; status?: string } | null;
  proposal: { status: string } | null;
  /** The property's stage in a deal. Set only in that deal's lists. */
  deal_stage?: 'presented' | 'visited' | 'reserved' | (string & {});
  /** Fields that the user's rules hide: they are empty and can't be changed. */
  withheld?: { address: boolean; owners: boolean };
  created_at?: string;
  updated_at?: string | number;
}

/** The keys by which a property can be opened. Unknown ones are empty. */
export type PropertyKeys = Pick<Property, '_id' | 'db_id' | 'code' | 'database' | 'member_database'>;

/** A property that the server doesn't have yet. It gives a code to one without. */
export type NewProperty = Omit<Partial<Property>, 'code' | 'new_code'> & {
  code?: string | null;
  new_code?: string | null;
};

/** A property as it is sent, with fields, features and photos as flat lists. */
export type SentProperty = Omit<Partial<Property>, 'fields' | 'features' | 'photos'> & {
  field_values?: CustomFieldValue[];
  features_values?: Pick<PropertyFeature, 'db_id' | 'name'>[];
  photos?: PropertyPhoto[];
};

/** An available property counts as out of date after so many days without a change. */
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

/** Adds defaults for missing fields, so that forms and details find every field. */
export function fillProperty(given: Partial<Property> = {}): Property {
  return fill<Property>(structuredClone(empty), given);
}

/** Whether the key is from the server. Records that haven't been uploaded have "0". */
export function isValidDbId(id: string | number | null | undefined): boolean {
  return !!id && id !== '0';
}
