/*
 * Checks the ordering helpers of the sales mirror and the edits, price changes and index figures
 * of the units table. Units are built from a blank property, and a test states just the fields it
 * depends on.
 */
import { expect, it } from 'vitest';
import { fillProperty } from '../property';
import type { BuildingUnit, SalesMirror } from '../property-answers';
import { blocksOf, statusRank } from './sales-mirror';
import { buildPropertyToSave, last12Months, readjust, replicate } from './units/unit-edits';

/**
 * Units are editable by default, so a test of missing rights has to lower `access_level` itself.
 */
const unit = (given: Partial<BuildingUnit>): BuildingUnit => ({
  ...fillProperty(),
  access_level: 'read_write',
  ...given,
});

it('sorts blocks and units by number', () => {
  const properties = ['10', '', '9'].map((property_unity) => unit({ property_unity }));
  const units_grouped = ['B', 'A', '10', '2'].map((property_block) => ({
    property_block,
    properties,
    units_status: [],
    total: 3,
  }));
  // Numeric block names are compared as numbers, so "2" precedes "10". "B" stays before "A"
  // because other names keep their given order, and the unit without a number goes last.
  const blocks = blocksOf({ units_grouped } as Partial<SalesMirror> as SalesMirror);
  expect(blocks.map((block) => block.property_block)).toEqual(['2', '10', 'B', 'A']);
  expect(blocks[0]!.properties.map((one) => one.property_unity)).toEqual(['9', '10', '']);
});

it('sorts an inactive unit last without touching its status', () => {
  const units = [unit({ active: false }), unit({ status: 'solded' }), unit({ status: 'pending' })];
  expect(units.toSorted((a, b) => statusRank(a) - statusRank(b)).map((one) => one.status)).toEqual([
    'pending',
    'solded',
    'available',
  ]);
});

it("readjusts prices to the cent, except for missing ones and units that the user can't edit", () => {
  const units = [unit({ sale_value: 1234.56 }), unit({}), unit({ sale_value: 1000, access_level: 'read' })];
  // 1234.56 plus 10% is 1358.016, rounded to 1358.02. The missing price stays null instead of
  // becoming 0.
  expect(readjust(units, 'sale_value', 10).map((one) => one.sale_value)).toEqual([1358.02, null, 1000]);
});

it('copies a value to similar units, and sends only changed fields', () => {
  const units = [
    unit({ property_block: 'A', garage: 2 }),
    unit({ property_block: 'A', db_id: '2' }),
    unit({ property_block: 'B' }),
  ];
  const copied = replicate(units, units[0]!, 'garage', 'property_block');
  expect(copied.map((one) => one.garage)).toEqual([2, 2, null]);
  // Without the last argument the value goes to all units, not only to those of the same block.
  expect(replicate(units, units[0]!, 'garage').map((one) => one.garage)).toEqual([2, 2, 2]);
  // The empty feature group doesn't count as a change, while `db_id` is sent along to identify the
  // unit.
  expect(buildPropertyToSave({ ...copied[1]!, features: { Outros: [] } }, units[1]!)).toEqual({
    db_id: '2',
    garage: 2,
  });
});

it("finds an index's last twelve months across years", () => {
  const year = (year: number, count: number) => ({
    year,
    months: Array.from({ length: count }, (_, i) => ({ value: i + 1 })),
  });
  const months = last12Months([{ 'IGP-M': [year(2025, 12), year(2026, 3)] }]).get('IGP-M')!;
  // The newest month comes first: three of 2026, then nine of 2025, from December back to April.
  // Index 3 is therefore December 2025.
  expect(months.map(({ value }) => value)).toEqual([3, 2, 1, 12, 11, 10, 9, 8, 7, 6, 5, 4]);
  expect(months[3]!.date).toBe('2025-12-01');
});
