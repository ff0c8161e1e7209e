import { sortRows } from '#widgets/table/table-columns';
import type { BuildingUnit, SalesMirror, StatusCount } from '../property-answers';

export type UnitState = StatusCount['status'];

export const STATUS_COLORS: Record<UnitState, string> = {
  available: '#629F18',
  reserved: '#FF9100',
  with_proposal: '#6736BE',
  solded: '#00A3D1',
  rented: '#FF0000',
  pending: '#FFEA00',
  inactive: '#000000',
};

const STATUS_ORDER: readonly UnitState[] = [
  'pending',
  'available',
  'reserved',
  'with_proposal',
  'solded',
  'rented',
  'inactive',
];

/** The unit's state. An inactive one is only "inactive", whatever its status. */
export const stateOf = ({ active, status }: Pick<BuildingUnit, 'active' | 'status'>): UnitState =>
  active ? status : 'inactive';
export const statusRank = (unit: BuildingUnit): number => STATUS_ORDER.indexOf(stateOf(unit));

/** The translation key of a state, in the singular or plural. */
export function statusWord(status: UnitState, count = 1): string {
  if (count !== 1) return `${status}s`;
  return status === 'pending' ? 'property_is_pending' : status;
}

export const counted = (counts: readonly StatusCount[]): StatusCount[] =>
  counts.filter(({ status, count }) => status && count > 0);

/** Sorts blocks with numbers as names first, the others stay in their order. Units are sorted by number. */
export function blocksOf({ units_grouped }: SalesMirror): SalesMirror['units_grouped'] {
  const rank = (name: string): number => (/^(0|[1-9]\d*)$/.test(name) ? Number(name) : Number.MAX_SAFE_INTEGER);
  return units_grouped
    .filter((block) => block?.properties?.length)
    .map((block) => ({
      ...block,
      units_status: counted(block.units_status),
      properties: sortRows(block.properties, { name: 'property_unity' }, 'asc'),
    }))
    .sort((a, b) => rank(a.property_block) - rank(b.property_block));
}
