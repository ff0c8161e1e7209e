import { foldAccents } from '#core/texts/fold-accents';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import type { PropertyAtAddress, PropertySuggestions } from '#properties/property-answers';
import type { Property } from '#properties/property';
import { unitComplement } from '#properties/address-line';
import { networkProperties } from './property-hooks.ts';
import { searchAnywhere } from './property-lists.ts';
import { plainAddress, propertyRecords, type StoredProperty, usersOf } from './property-records.ts';
import { knownProperty, seesProperty, visibleTo } from './property-rights.ts';
import { PropertyView } from './property-view.ts';

/** Suggests values that contain the typed words, grouped by field. */
export function suggest(services: Services, call: Call, text: string, onlyBuildings: boolean): PropertySuggestions {
  const seen = visibleTo(call);
  const where = onlyBuildings ? { building: true } : {};
  const property_type = propertyRecords(services).distinct(call.database, 'type', where, seen && { either: seen });
  if (!text.trim()) return { address: [], neighborhood: [], city: [], building: [], property_type };
  const { rows } = propertyRecords(services).page(call.database, {
    where,
    search: searchAnywhere(call, text),
    limit: 500,
    ...(seen && { either: seen }),
  });
  const values = (read: (property: StoredProperty) => string): string[] => fitting(rows.map(read), text);
  return {
    address: values((property) => knownProperty(call, property).address),
    neighborhood: values(placeOf),
    city: values((property) => property.city),
    building: values((property) => property.building_name),
    property_type,
  };
}

/** The same for the properties that partners share in a network, without what is hidden from partners. */
export function suggestShared(
  services: Services,
  { database }: Call,
  network: string,
  text: string,
): PropertySuggestions {
  const { rows, types } = networkProperties.get(services)?.offered(database, network, text) ?? { rows: [], types: [] };
  return {
    address: [],
    neighborhood: fitting(rows.map(placeOf), text),
    city: [],
    building: [],
    property_type: [...new Set(types)],
  };
}

const placeOf = ({ neighborhood, city }: Pick<StoredProperty, 'neighborhood' | 'city'>): string =>
  neighborhood && `${neighborhood}, ${city}`;

/** The first different values that contain words with all the typed beginnings. */
function fitting(values: readonly string[], text: string): string[] {
  const beginnings = foldAccents(text)
    .split(/[\s,]+/)
    .filter(Boolean);
  const fits = (value: string): boolean => {
    const words = foldAccents(value).split(/[\s,]+/);
    return beginnings.every((beginning) => words.some((word) => word.startsWith(beginning)));
  };
  return [...new Set(values.filter((value) => value && fits(value)))].slice(0, 5);
}

type Place = Pick<Property, 'address_complement' | 'property_block' | 'property_unity'>;

/** The fields that users may see without access: enough to write to the listing broker. */
const TOLD_TO_ALL = [
  'db_id',
  'code',
  'key_id',
  'database',
  'neighborhood',
  'city',
  'cover_photo',
  'sale_value',
  'rental_value',
] as const;

/** Whether both name the same unit. The complement of one may repeat what the other has as block and unit. */
function isSameUnit(one: Place, other: Place): boolean {
  // The form names the unit before its type is known, which decides the word.
  const complementOf = (place: Place): string =>
    plainAddress(place.address_complement || unitComplement(place)).replace(/\bunidade\b/, 'apto');
  const fits = (field: 'property_block' | 'property_unity'): boolean =>
    !one[field] || !other[field] || plainAddress(one[field]) === plainAddress(other[field]);
  return complementOf(one) === complementOf(other) && fits('property_block') && fits('property_unity');
}

/** Finds another property at the same address. The form sends the code of the edited one, to leave it out. */
export function atAddress(services: Services, call: Call): PropertyAtAddress {
  const {
    address = '',
    city = '',
    code,
    address_complement = '',
    property_block = '',
    property_unity = '',
    building_name,
  } = call.query;
  if (!address.trim()) return {};
  const twin = propertyRecords(services)
    .all(call.database, { address: plainAddress(address), city: foldAccents(city) })
    .find(
      (one) =>
        one.code !== code &&
        isSameUnit(one, { address_complement, property_block, property_unity }) &&
        (!building_name || plainAddress(one.building_name) === plainAddress(building_name)),
    );
  if (!twin) return {};
  const [broker] = usersOf(twin);
  const has_permission = seesProperty(call, twin);
  const row = new PropertyView(services, call).row(twin);
  const shown = has_permission ? row : Object.fromEntries(TOLD_TO_ALL.map((field) => [field, row[field]]));
  return { property: { ...(shown as Property), listing_broker: broker ? { db_id: broker } : null }, has_permission };
}
