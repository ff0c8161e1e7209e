import { foldAccents } from '#core/texts/fold-accents';
import type { Stored } from '#local/store/collection';
import { fieldNames } from '#local/store/field-names';
import { openOnce } from '#local/store/open-once';
import { unitComplement } from '#properties/address-line';
import type { CoverPhoto, Property, PropertyMultimedia, PropertyPhoto } from '#properties/property';
import type { PropertyLinkType } from '#properties/property-link-types';

/** Fields that the services set themselves, or that clients change by special rules. */
type RuledField =
  | '_id'
  | '_rev'
  | 'action'
  | 'building_code'
  | 'building_details'
  | 'building_id'
  | 'building_parameters'
  | 'building_site_url'
  | 'code'
  | 'cover_photo'
  | 'cover_photo_private'
  | 'created_at'
  | 'database'
  | 'db_id'
  | 'deal_stage'
  | 'features'
  | 'fields'
  | 'image_url'
  | 'key_id'
  | 'last_updated_at'
  | 'links'
  | 'listing_brokers'
  | 'member_database'
  | 'member_register_code'
  | 'multimidias'
  | 'network'
  | 'new_code'
  | 'owners'
  | 'photos'
  | 'photos_count'
  | 'profile_image_url'
  | 'property_base'
  | 'proposal'
  | 'refused'
  | 'site_highlights_section'
  | 'site_url_member'
  | 'updated_at'
  | 'url_share'
  | 'withheld';

/** Fields that are stored as sent. A new field of `Property` doesn't compile until it is here or above. */
export const plainFields = fieldNames<Exclude<keyof Property, RuledField>>({
  alternative_code: true,
  active: true,
  status: true,
  stage: true,
  send_owner_property_review: true,
  available_digital_real_estate: true,
  building: true,
  building_name: true,
  finality: true,
  property_type: true,
  measure_type: true,
  area: true,
  useful_area: true,
  lot_area: true,
  property_dimension: true,
  bedroom: true,
  suite: true,
  bathroom: true,
  garage: true,
  built: true,
  sun_position: true,
  address: true,
  address_complement: true,
  property_block: true,
  property_unity: true,
  neighborhood: true,
  city: true,
  state: true,
  zipcode: true,
  country: true,
  latitude: true,
  longitude: true,
  sale_value: true,
  rental_value: true,
  property_situation: true,
  vacation_rental: true,
  vacation_rental_guests: true,
  vacation_charge_additional_guests: true,
  vacation_additional_value_guest: true,
  service_fee: true,
  house_rules: true,
  visit_only_realtor: true,
  visit_time: true,
  description: true,
  site_title: true,
  site_description: true,
  site_meta_description: true,
  site_url: true,
  site_publish: true,
  site_publish_price: true,
  nearby: true,
  property_calendar: true,
});

export type StoredPhoto = Omit<PropertyPhoto, 'action' | 'db_id' | 'image_key'> & { db_id: number; image_key: string };
export type StoredMultimedia = Omit<PropertyMultimedia, 'action' | 'db_id'> & { db_id: number };

export interface StoredProperty extends Stored, Pick<Property, (typeof plainFields)[number]> {
  /** The state set by hand. `local/homes` derives `status` from it and from deals, leases and reserves. */
  set_status?: Property['status'] | undefined;
  /** The asking price when it was sold. */
  sold_value?: number | null;
  /** Set in the site builder. */
  site_highlights_section: boolean;
  /** The building that the property is a unit of. */
  building_id: number | null;
  /** Keys of contacts, with their shares in percent. */
  owners: { id: number; percentage: number }[];
  /** Contacts by their key, users by their uid. The first "listing broker" is the main one. */
  links: { contact_id: string; contact_type: string; link_type: PropertyLinkType | '' }[];
  features: { db_id: number; name: string }[];
  /** The values of the custom fields by their name: "condominium", "iptu", "with_plaque" and so on. */
  values: Record<string, unknown>;
  photos: StoredPhoto[];
  cover_photo: CoverPhoto | null;
  cover_photo_private: CoverPhoto | null;
  multimidias: StoredMultimedia[];
  /** The highest key given to a photo or video so far. */
  last_media: number;
  /** An owner has sent changes that await a review. */
  owner_changes: boolean;
  created_at: string;
  updated_at: string;
  /** The record's key on the device that created it. */
  client_id?: string;
}

/** The uids of the linked users. For them it counts as one of their own properties. */
export const usersOf = ({ links }: Pick<StoredProperty, 'links'>): string[] =>
  links.filter((link) => link.contact_type === 'user').map((link) => link.contact_id);

/** Replaces the users of a property. A user who gets the same part twice has it once. */
export function replaceUsers(
  links: StoredProperty['links'],
  replace: (uid: string) => string,
): StoredProperty['links'] {
  const replaced = links.map((link) =>
    link.contact_type === 'user' ? { ...link, contact_id: replace(link.contact_id) } : link,
  );
  const isSame = (one: (typeof links)[number], other: (typeof links)[number]): boolean =>
    one.contact_id === other.contact_id && one.contact_type === other.contact_type && one.link_type === other.link_type;
  return replaced.filter((link, i) => replaced.findIndex((one) => isSame(one, link)) === i);
}

export const listedBy = (uid: string): StoredProperty['links'][number] => ({
  contact_id: uid,
  contact_type: 'user',
  link_type: 'listing broker',
});

/** An address without accents and punctuation, for comparisons. */
export const plainAddress = (text: string): string =>
  foldAccents(text)
    .replace(/[\s,.-]+/g, ' ')
    .trim();

/** Index words for a search in one field. The field "open" has everything except the street. */
export const wordsOf = (field: string, text: string): string =>
  text
    .split(/[\s,;()]+/)
    .filter(Boolean)
    .map((word) => `${field}:${word}`)
    .join(' ');

export const propertyRecords = openOnce<StoredProperty>({
  name: 'property',
  columns: {
    building: (property) => property.building,
    building_id: (property) => property.building_id ?? 0,
    building_name: (property) => foldAccents(property.building_name),
    active: (property) => property.active,
    status: (property) => property.status,
    stage: (property) => property.stage,
    finality: (property) => property.finality,
    type: (property) => property.property_type,
    measure: (property) => property.measure_type,
    bedroom: (property) => property.bedroom ?? 0,
    suite: (property) => property.suite ?? 0,
    bathroom: (property) => property.bathroom ?? 0,
    garage: (property) => property.garage ?? 0,
    area: (property) => property.area ?? 0,
    useful_area: (property) => property.useful_area ?? 0,
    lot_area: (property) => property.lot_area ?? 0,
    for_sale: (property) => property.building || !!property.sale_value,
    for_rent: (property) => property.building || !!property.rental_value,
    sale: (property) => property.sale_value ?? 0,
    rental: (property) => property.rental_value ?? 0,
    price: (property) => property.sale_value || property.rental_value || 0,
    size: (property) => property.useful_area || property.area || property.lot_area || 0,
    vacation: (property) => property.vacation_rental,
    address: (property) => plainAddress(property.address),
    city: (property) => foldAccents(property.city),
    neighborhood: (property) => foldAccents(property.neighborhood),
    latitude: (property) => property.latitude,
    longitude: (property) => property.longitude,
    owners: (property) => property.owners.map((owner) => String(owner.id)),
    links: (property) =>
      property.links.flatMap((link) => [link.contact_id, link.link_type, `${link.contact_id} ${link.link_type}`]),
    features: (property) => property.features.map((feature) => String(feature.db_id)),
    users: usersOf,
    plaque: (property) => property.values['with_plaque'] === true,
    published: (property) => property.site_publish,
    photos: (property) => property.photos.length,
    owner_changes: (property) => property.owner_changes,
    number: (property) => Number(property.code) || 0,
    /** Negative, so that ascending order begins with the newest. */
    age: (property) => -Date.parse(property.created_at),
    touched: (property) => -Date.parse(property.updated_at),
    client_id: (property) => property.client_id ?? '',
  },
  orders: [
    ['touched'],
    ['building_id'],
    ['client_id'],
    ['address'],
    // The order of pickers, and an index with all columns that the counts of lists need.
    ['building', 'price'],
    ['active', 'status', 'building', 'owner_changes', 'latitude', 'longitude', 'users'],
  ],
  words: (property) => [
    property.code,
    property.alternative_code,
    property.address,
    property.address_complement,
    property.neighborhood,
    property.city,
    property.building_name,
    property.zipcode,
    wordsOf(
      'open',
      [property.code, property.alternative_code, property.neighborhood, property.city, property.building_name].join(
        ' ',
      ),
    ),
    wordsOf('code', `${property.code} ${property.alternative_code}`),
    wordsOf('address', property.address),
    wordsOf('neighborhood', property.neighborhood),
    wordsOf('city', property.city),
    wordsOf('building', property.building_name),
  ],
  // Pages, contracts and invitations name a flat by its complement.
  complete: (property) =>
    property.address_complement ? property : { ...property, address_complement: unitComplement(property) },
});
