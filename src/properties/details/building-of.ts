import { copyOf } from '../form/property-changes';
import type { Property } from '../property';

/** The building that a unit names, made from the unit: without its keys and codes, which would make it the unit again. */
export function buildingOf(unit: Property): Partial<Property> {
  return { ...copyOf(unit), property_base: unit.key_id, building: true, active: true, status: 'available', owners: [] };
}
