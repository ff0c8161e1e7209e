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
  ['', ['82'], 'Apto. 82'],
  ['Apto. 81', ['82'], 'Apto. 82'],
  ['Apto. 81', ['8', '', '8', '82'], 'Apto. 82'],
  // The word before the number stays while the number is typed again.
  ['Conj. 81', ['8', '', '8', '82'], 'Conj. 82'],
  ['Fundos', ['82'], 'Fundos'],
  ['Apto. 81, cobertura', ['82'], 'Apto. 81, cobertura'],
])('the complement %o of unit 81 becomes, while %o is typed, %o', (address_complement, typed, after) => {
  const opened = { ...unit('', '81'), address_complement };
  const edited = typed.reduce((before, number) => {
    const now = { ...before, property_unity: number };
    return { ...now, address_complement: followUnit(now, before, opened) };
  }, opened);
  expect(edited.address_complement).toBe(after);
});

it('follows a block, and keeps a complement that is being typed', () => {
  const opened = { ...unit('A', '81'), address_complement: 'Bloco A - Apto. 81' };
  expect(followUnit({ ...opened, property_block: 'B' }, opened, opened)).toBe('Bloco B - Apto. 81');
  expect(followUnit({ ...opened, property_block: '' }, opened, opened)).toBe('Apto. 81');
  expect(followUnit({ ...opened, address_complement: '' }, opened, opened)).toBe('');
  const office = { ...unit('', '13'), address_complement: 'Conj. 12' };
  expect(followUnit(office, unit('', '12'), { ...unit('', ''), address_complement: '' })).toBe('Conj. 13');
});
