import type { CustomField } from '#core/fields/custom-field';
import { placeAddress, routeAddress } from '#core/places/map-addresses';
import { readPosition } from '../outside-pages';
import { addressLines } from './contact-address.component';

const rows = (values: Record<string, string>): CustomField[][] =>
  Object.entries(values).map(([field_id, value]) => [{ field_id, value } as CustomField]);

it.each([
  [
    { ADDRESS: 'Rua A, 1', Neighborhood: 'Moema', city: 'São Paulo', state: 'SP', zipcode: '04029-000' },
    ['Rua A, 1', 'Moema, São Paulo - SP', '04029-000'],
  ],
  [{ address: 'Rua A, 1', city: 'Santos' }, ['Rua A, 1', 'Santos']],
  [{ city: 'Santos', state: 'SP' }, []],
])('leaves out missing parts of an address', (values, lines) => expect(addressLines(rows(values))).toEqual(lines));

it.each([
  ['-23.5,-46.6', { latitude: -23.5, longitude: -46.6 }],
  ['', undefined],
  [null, undefined],
  ['perto da praça', undefined],
])('reads the position "%s"', (location, position) => expect(readPosition(location)).toEqual(position));

it('links to the place and to the route', () => {
  const position = readPosition('-23.5,-46.6')!;
  expect(new URL(placeAddress(position)).searchParams.get('q')).toBe('-23.5,-46.6');
  expect(Object.fromEntries(new URL(routeAddress(position, 'app')).searchParams)).toEqual({
    api: '1',
    destination: '-23.5,-46.6',
    travelmode: 'driving',
  });
});
