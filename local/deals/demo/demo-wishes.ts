/*
 * Builds two parts of a demo deal from a stored property: a search profile that fits it and a
 * record of having shown it.
 */
import type { StoredProperty } from '#local/properties/property-records';
import type { StoredDeal, StoredProfile } from '../deal-records.ts';

/** A search profile that this property matches. */
export function profileFor(property: StoredProperty, neighborhoods: string[] = []): Omit<StoredProfile, 'db_id'> {
  const { property_type, finality, bedroom, garage, useful_area } = property;
  // Limits are kept loose so that the property still fits: 73 m² gives 58.4, rounded down to a
  // minimum of 50. Unknown sizes count as 0. The city is set just when no neighborhood is given.
  return {
    type: property_type,
    finality: finality as StoredProfile['finality'],
    stage: 'none',
    bedroom: Math.min(5, bedroom ?? 0),
    suite: 0,
    bathroom: 0,
    garage: Math.min(1, garage ?? 0),
    minimum_area: Math.floor(((useful_area ?? 0) * 0.8) / 10) * 10,
    measure_type: 'M²',
    neighborhoods,
    cities: neighborhoods.length ? [] : ['São Paulo'],
    features: {},
  };
}

export function shown(
  property: StoredProperty,
  date: string,
  source = 'in person',
): StoredDeal['properties_presented'][number] {
  const { db_id, code, address, property_situation } = property;
  return {
    date,
    property_id: db_id,
    property_code: code,
    property_address: address,
    property_situation,
    source,
    seen: true,
  };
}
