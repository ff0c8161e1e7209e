/*
 * Pins down how a complement is built from block, unit and type, and when an edit of those fields
 * may rewrite it.
 */
import { followUnit, unitComplement } from './address-line';

const unit = (property_block: string, property_unity: string, property_type = 'Apartamento') => ({
  property_block,
  property_unity,
  property_type,
});

// A block alone is enough for "Apto.", even for a "Sala comercial". Without one, the type must
// look like a flat, or the word is "Unidade".
it.each([
  ['', '', 'Apartamento', ''],
  ['B', '', 'Apartamento', 'Bloco B'],
  ['', '81', 'Apartamento duplex', 'Apto. 81'],
  ['', '81', 'Casa de condomínio', 'Unidade 81'],
  ['', '81', '', 'Unidade 81'],
  ['B', '81', 'Sala comercial', 'Bloco B - Apto. 81'],
])('block %o and unit %o of type %o make the complement %o', (block, number, type, complement) =>
  expect(unitComplement(unit(block, number, type))).toBe(complement),
);

// The word before the number survives a new number, so "Conj. 81" becomes "Conj. 82". Text beyond
// that pattern stays untouched.
it.each([
  ['', '', '12', 'Apto. 12'],
  ['', '81', '82', 'Apto. 82'],
  ['Apto. 81', '81', '82', 'Apto. 82'],
  ['Conj. 81', '81', '82', 'Conj. 82'],
  ['Conj. 81', '81', '', ''],
  // It was typed before the unit, and doesn't name it.
  ['Torre 1', '', '101', 'Torre 1'],
  ['Fundos', '81', '82', 'Fundos'],
  ['Apto. 81, cobertura', '81', '82', 'Apto. 81, cobertura'],
  ['', '81', '81', ''],
])('the complement %o of unit %o becomes, as unit %o, %o', (address_complement, before, now, after) =>
  expect(followUnit(unit('', now), { ...unit('', before), address_complement })).toBe(after),
);

it('follows block and type', () => {
  const home = { ...unit('A', '81'), address_complement: 'Bloco A - Apto. 81' };
  expect(followUnit(unit('B', '81'), home)).toBe('Bloco B - Apto. 81');
  expect(followUnit(unit('', '81'), home)).toBe('Apto. 81');
  // "Unidade 12" was the generated text while the type was empty, so it still follows once the
  // type is known.
  const early = { ...unit('', '12', ''), address_complement: 'Unidade 12' };
  expect(followUnit(unit('', '12'), early)).toBe('Apto. 12');
  expect(followUnit(unit('', '12'), { ...early, address_complement: 'Conj. 12' })).toBe('Conj. 12');
});
