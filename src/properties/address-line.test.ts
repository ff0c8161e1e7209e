import { followUnit, unitComplement } from './address-line';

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

it.each([
  ['', 'Apto. 82'],
  ['Apto. 81', 'Apto. 82'],
  ['Conj. 81', 'Conj. 82'],
  ['Fundos', undefined],
  ['Apto. 81, cobertura', undefined],
])('the complement %o of unit 81 becomes %o for unit 82', (complement, after) =>
  expect(followUnit(complement, unit('', '81'), unit('', '82'))).toBe(after),
);
