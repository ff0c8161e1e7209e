import { toQueryText } from '#core/requests/query-text';
import { isValidDbId, type Property } from '../property';

/** The query for the lookup of other properties at the address; empty while the address is incomplete. */
export function placeQuery(property: Property): string {
  const { address, neighborhood, city, address_complement, property_block, property_unity, building_name } = property;
  if (!address || !neighborhood || !city) return '';
  const code = isValidDbId(property.code) ? property.code : '';
  const parts = Object.entries({
    address,
    city,
    address_complement,
    property_block,
    code,
    property_unity,
    building_name,
  });
  return toQueryText(Object.fromEntries(parts.filter(([, value]) => value)));
}
