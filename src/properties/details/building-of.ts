import { copyOf } from '../form/property-changes';
import type { NewProperty, Property } from '../property';

/** A new building with the data of one of its units, without the unit's keys, codes, owners and number. */
export const buildingOf = (unit: Property): NewProperty => ({
  ...copyOf(unit),
  code: null,
  new_code: null,
  alternative_code: unit.alternative_code,
  property_base: unit.key_id,
  building: true,
  active: true,
  owners: [],
  property_block: '',
  property_unity: '',
  address_complement: '',
});
