import { copyOf } from '../form/property-changes';
import type { Property } from '../property';

/** The building that a unit names, made from the unit: without its keys and codes, and without its place in the building. */
export const buildingOf = (unit: Property): Partial<Property> => ({
  ...copyOf(unit),
  property_base: unit.key_id,
  building: true,
  active: true,
  owners: [],
  property_block: '',
  property_unity: '',
  address_complement: '',
});
