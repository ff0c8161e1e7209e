import { allFields, type FieldGroups, findField, withFieldValue } from '#core/fields/custom-field';
import { isSame } from '#core/offline/changed-parts';
import { isCountry } from '#core/places/country';
import { fillProperty, isValidDbId, type Property } from '../property';
import { namedOwners } from '../property-validation';
import type { FormSetup } from './form-setup.service';

/** The record with a value for every field of the form. */
export function toForm(given: Property, { parameters, fields }: Pick<FormSetup, 'parameters' | 'fields'>): Property {
  const property = fillProperty(given);
  return {
    ...property,
    // Not the country of `fillProperty`: the agency may be in another one.
    country: given.country || parameters.country,
    status: property.status || 'available',
    new_code: isValidDbId(property.code) ? property.code : property.new_code,
    fields: withEveryValue(property.fields ?? fields),
  };
}

function withEveryValue(groups: FieldGroups): FieldGroups {
  return Object.fromEntries(
    Object.entries(groups).map(([key, rows]) => [
      key,
      rows.map((row) => row.map((field) => ({ ...field, value: field.value ?? null }))),
    ]),
  );
}

/** Fields that a copy doesn't take over, because they belong to one property or are set by the server. */
const OWN = new Set<string>([
  'db_id',
  'code',
  'new_code',
  'alternative_code',
  'key_id',
  'site_url',
  'site_title',
  'site_meta_description',
  'url_share',
  'active',
  'status',
  'property_calendar',
  'building_details',
  'building_parameters',
  'withheld',
] satisfies (keyof Property)[]);

/** A new property with the data of a known one. The server copies the photos and creates the videos again. */
export function copyOf(source: Property): Property {
  // Drop the fields that the device adds to its copies.
  const known = fillProperty();
  const shared = Object.entries(source).filter(([key]) => key in known && !OWN.has(key));
  const copy = fillProperty(structuredClone(Object.fromEntries(shared)));
  return {
    ...copy,
    photos: Object.fromEntries(
      Object.entries(copy.photos).map(([category, list]) => [
        category,
        list
          .filter(({ action }) => action !== 'DELETE')
          .map((photo) => ({ ...photo, action: 'CLONE' as const, upload_id: crypto.randomUUID() })),
      ]),
    ),
    multimidias: copy.multimidias.map(({ db_id: _, ...item }) => ({ ...item, action: 'POST' })),
  };
}

/** The building's fields, with the unit's own values where the building has none. */
function fieldsOfUnit(unit: Property, building: Property): FieldGroups | null {
  if (!building.fields) return unit.fields;
  const isOpen = (value: unknown): boolean => !value || isSame(value, null);
  return allFields(unit.fields)
    .filter(({ field_id }) => isOpen(findField(building.fields, field_id)?.value))
    .reduce((fields, { field_id, value }) => withFieldValue(fields, field_id, value), withEveryValue(building.fields));
}

/**
 * The form's unit with the data of its building. It keeps its own keys, owners, status, title, summary and covers, and the
 * values that the building doesn't have, such as a price.
 */
export function prepareBuildingClone(unit: Property, building: Property): Property {
  const { code, new_code, db_id, key_id, links, owners, active, status, cover_photo, cover_photo_private } = unit;
  const { site_title, site_meta_description } = unit;
  const blank = fillProperty();
  const said = Object.entries(copyOf(building)).filter(
    ([key, value]) => OWN.has(key) || !isSame(value, blank[key as keyof Property]),
  );
  return {
    ...unit,
    ...Object.fromEntries(said),
    code,
    new_code,
    alternative_code: building.alternative_code || unit.alternative_code,
    db_id,
    key_id,
    links,
    owners,
    active,
    status,
    site_title,
    site_meta_description,
    property_block: unit.property_block || building.property_block,
    property_unity: unit.property_unity || building.property_unity,
    address_complement: unit.address_complement || building.address_complement,
    ...(unit.photos_count && { cover_photo, cover_photo_private }),
    fields: fieldsOfUnit(unit, building),
    building: false,
    visit_time: '',
    visit_only_realtor: false,
    site_publish: true,
    site_publish_price: true,
  };
}

/** The edited record as it is saved, without empty rows. */
export function buildPropertyToSave(property: Property): Property {
  const { nearby, owners, links, zipcode, country, description, site_description } = property;
  return {
    ...property,
    nearby: nearby.filter((place) => place.trim()),
    owners: namedOwners(owners).filter(({ type }) => type),
    links: links.filter(({ contact_type }) => contact_type),
    zipcode: isCountry(country, 'BR') ? (zipcode ?? '').replace(/^(\d{5})(\d{3})$/, '$1-$2') : zipcode,
    site_description: site_description || (isValidDbId(property.db_id) ? '' : description),
  };
}
