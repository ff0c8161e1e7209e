/*
 * Checks that an address is placed by its street, postal code or neighborhood, and that `locate`
 * gives null when these don't settle it.
 */
import { describe, expect, it } from 'vitest';
import { locate } from '#local/places/places';

describe('where an address lies', () => {
  const pinheiros = { latitude: -23.5665, longitude: -46.6868 };

  it.each([
    ['a street, however it is typed', { address: 'rua capote valente 300', city: 'Sao Paulo' }],
    ['a postal code', { address: 'R. Capote, 300', zip_code: '05409002' }],
    ['a neighborhood', { address: 'Travessa Nova, 1', neighborhood: 'pinheiros' }],
  ])('is found by %s', (_, address) => {
    const { latitude, longitude } = locate(address)!;
    // The distance is in degrees: 0.006 off both ways gives about 0.0085 and passes.
    expect(Math.hypot(latitude - pinheiros.latitude, longitude - pinheiros.longitude)).toBeLessThan(0.01);
  });

  // The same unknown street is found above through its neighborhood.
  it.each([[{}], [{ address: 'Travessa Nova, 1' }], [{ address: 'Rua Girassol, 10', city: 'Recife' }]])(
    'is not guessed for %j',
    (address) => expect(locate(address)).toBeNull(),
  );
});
