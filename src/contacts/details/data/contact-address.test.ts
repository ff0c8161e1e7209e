/*
 * Checks how the location text becomes a position and how that position is written into the map
 * addresses.
 */
import { placeAddress, routeAddress } from '#core/places/map-addresses';
import { readPosition } from '../outside-pages';

// Empty, null and unreadable text must all give undefined, because the address card blocks its map
// and route on that.
it.each([
  ['-23.5,-46.6', { latitude: -23.5, longitude: -46.6 }],
  ['', undefined],
  [null, undefined],
  ['perto da praça', undefined],
])('reads the position "%s"', (location, position) => expect(readPosition(location)).toEqual(position));

it('links to the place and to the route', () => {
  const position = readPosition('-23.5,-46.6')!;
  expect(new URL(placeAddress(position)).searchParams.get('q')).toBe('-23.5,-46.6');
  // Comparing the whole query makes an additional parameter fail too.
  expect(Object.fromEntries(new URL(routeAddress(position, 'app')).searchParams)).toEqual({
    api: '1',
    destination: '-23.5,-46.6',
    travelmode: 'driving',
  });
});
