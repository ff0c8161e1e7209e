import { unitComplement } from './address-line';

const unit = (property_block: string, property_unity: string): Parameters<typeof unitComplement>[0] => ({
  property_block,
  property_unity,
});

it.each([
  ['', '', ''],
  ['B', '', 'Bloco B'],
  ['', '81', 'Apto. 81'],
  ['B', '81', 'Bloco B - Apto. 81'],
])('block %o and unit %o make the complement %o', (block, number, complement) =>
  expect(unitComplement(unit(block, number))).toBe(complement),
);
