import { toCents } from '#core/money/money';
import { isSame } from '#core/offline/changed-parts';
import type { ReadjustmentHistory, ReadjustmentYear } from '#leases/annual-readjustment.service';
import { followUnit } from '../../address-line';
import { pricedFields } from '../../form/site-texts/automatic-texts';
import { mayWrite } from '../../details/opened-property';
import type { Property } from '../../property';
import type { BuildingUnit } from '../../property-answers';

type Kind = 'string' | 'float' | 'currency' | 'int' | 'select';

/** The columns of the table in their order, with their types. */
export const UNIT_FIELDS = {
  code: 'string',
  property_block: 'string',
  property_unity: 'string',
  address_complement: 'string',
  area: 'float',
  useful_area: 'float',
  lot_area: 'float',
  sale_value: 'currency',
  rental_value: 'currency',
  status: 'select',
  active: 'select',
  bedroom: 'int',
  bathroom: 'int',
  suite: 'int',
  garage: 'int',
  description: 'select',
  site_description: 'select',
  site_publish: 'select',
  features: 'select',
} as const satisfies Partial<Record<keyof Property, Kind>>;

export type UnitField = keyof typeof UNIT_FIELDS;
export type PriceField = 'sale_value' | 'rental_value';

export const unitFields = Object.keys(UNIT_FIELDS) as UnitField[];
const ADDRESS: readonly UnitField[] = ['property_block', 'property_unity', 'address_complement'];

export function isEditable(unit: BuildingUnit, field: UnitField): boolean {
  return mayWrite(unit.access_level) && !(unit.withheld?.address && ADDRESS.includes(field));
}

function isSameIn(field: UnitField, one: BuildingUnit, other: BuildingUnit): boolean {
  if (one[field] === other[field]) return true;
  if (field !== 'features') return isSame(one[field], other[field]);
  const keys = ({ features }: BuildingUnit): string[] =>
    Object.values(features).flatMap((list) => list.map(({ db_id }) => String(db_id)));
  return isSame(keys(one).sort(), keys(other).sort());
}

export function changedFields(unit: BuildingUnit, before: BuildingUnit): UnitField[] {
  return unit === before ? [] : unitFields.filter((field) => !isSameIn(field, unit, before));
}

/** The unit's key and its changed fields only, so that the save keeps changes by other users. */
export function buildPropertyToSave(unit: BuildingUnit, before: BuildingUnit): Partial<Property> {
  const changed = [...changedFields(unit, before), ...pricedFields.filter((field) => unit[field] !== before[field])];
  return {
    db_id: unit.db_id,
    ...Object.fromEntries(changed.map((field) => [field, unit[field]])),
    ...(changed.includes('code') && { new_code: unit.code }),
  };
}

/** Copies a field's value from one unit to those with the same value in `alikeIn`; to all without it. */
export function replicate(
  units: readonly BuildingUnit[],
  source: BuildingUnit,
  field: UnitField,
  alikeIn?: UnitField,
): BuildingUnit[] {
  return units.map((unit) =>
    isEditable(unit, field) && (!alikeIn || isSameIn(alikeIn, unit, source))
      ? { ...unit, [field]: source[field] }
      : unit,
  );
}

/** Lets the complement follow a change of block or number. `entered` is the unit when the user chose the cell. */
export function withComplement(unit: BuildingUnit, before: BuildingUnit, entered: BuildingUnit): BuildingUnit {
  if (unit.property_block === before.property_block && unit.property_unity === before.property_unity) return unit;
  return { ...unit, address_complement: followUnit(unit, entered) };
}

/** Changes a price by a percentage. Units without this price stay as they are. */
export function readjust(units: readonly BuildingUnit[], field: PriceField, percent: number): BuildingUnit[] {
  return units.map((unit) => {
    const price = unit[field];
    return price && isEditable(unit, field) ? { ...unit, [field]: toCents(price + (price * percent) / 100) } : unit;
  });
}

export interface ReadjustmentMonth {
  value: number;
  /** The first day of the month. */
  date: string;
  simulated?: boolean;
}

/** The last 12 months of each index, the latest first. */
export function last12Months(history: readonly ReadjustmentHistory[]): Map<string, ReadjustmentMonth[]> {
  const monthsOf = ({ year, months, simulated }: ReadjustmentYear): ReadjustmentMonth[] =>
    months.map(({ value }, i) => ({ value, simulated, date: `${year}-${String(i + 1).padStart(2, '0')}-01` }));
  const latest = (years: ReadjustmentYear[]): ReadjustmentMonth[] =>
    years
      .flatMap(monthsOf)
      .sort((a, b) => b.date.localeCompare(a.date))
      .slice(0, 12);
  return new Map(history.flatMap((indexes) => Object.entries(indexes).map(([name, years]) => [name, latest(years)])));
}
