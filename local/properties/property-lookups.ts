import { foldAccents } from '#core/texts/fold-accents';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import type { PropertyAtAddress, PropertySuggestions } from '#properties/property-answers';
import type { Property } from '#properties/property';
import { searchAnywhere } from './property-lists.ts';
import { plainAddress, propertyRecords, type StoredProperty, usersOf } from './property-records.ts';
import { knownProperty, seesProperty, visibleTo } from './property-rights.ts';
import { PropertyView } from './property-view.ts';

/** Suggests values that contain the typed words, grouped by field. */
export function suggest(services: Services, call: Call, text: string, onlyBuildings: boolean): PropertySuggestions {
  const none = { address: [], neighborhood: [], city: [], building: [] };
  if (!text.trim()) return none;
  const seen = visibleTo(call);
  const where = onlyBuildings ? { building: true } : {};
  const { rows } = propertyRecords(services).page(call.database, {
    where,
    search: searchAnywhere(call, text),
    limit: 500,
    ...(seen && { either: seen }),
  });
  const beginnings = foldAccents(text)
    .split(/[\s,]+/)
    .filter(Boolean);
  const fits = (value: string): boolean => {
    const words = foldAccents(value).split(/[\s,]+/);
    return beginnings.every((beginning) => words.some((word) => word.startsWith(beginning)));
  };
  const values = (read: (property: StoredProperty) => string): string[] =>
    [...new Set(rows.map(read).filter((value) => value && fits(value)))].slice(0, 5);
  return {
    address: values((property) => knownProperty(call, property).address),
    neighborhood: values(({ neighborhood, city }) => neighborhood && `${neighborhood}, ${city}`),
    city: values((property) => property.city),
    building: values((property) => property.building_name),
  };
}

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

/** Finds another property at the same address. The form sends the code of the edited one, to leave it out. */
export function atAddress(services: Services, call: Call): PropertyAtAddress {
  const {
    address = '',
    city = '',
    code,
    address_complement = '',
    property_block,
    property_unity,
    building_name,
  } = call.query;
  if (!address.trim()) return {};
  const same = (one: string, other: string | undefined): boolean =>
    other === undefined || plainAddress(one) === plainAddress(other);
  const twin = propertyRecords(services)
    .all(call.database, { address: plainAddress(address), city: foldAccents(city) })
    .find(
      (one) =>
        one.code !== code &&
        same(one.address_complement, address_complement) &&
        same(one.property_block, property_block) &&
        same(one.property_unity, property_unity) &&
        same(one.building_name, building_name),
    );
  if (!twin) return {};
  const [broker] = usersOf(twin);
  const has_permission = seesProperty(call, twin);
  const row = new PropertyView(services, call).row(twin);
  const shown = has_permission ? row : Object.fromEntries(TOLD_TO_ALL.map((field) => [field, row[field]]));
  return { property: { ...(shown as Property), listing_broker: broker ? { db_id: broker } : null }, has_permission };
}
