/*
 * Checks that a typed number is kept only if the typed street is that of the postal code, whatever
 * its abbreviation, capitals or accents. "Dourado" makes it another street.
 */
import { withTypedNumber } from './typed-number';

it.each([
  ['Rua Girassol', 'Rua Girassol, 77', 'Rua Girassol, 77'],
  ['Rua Girassol', 'R. girassol 77', 'Rua Girassol 77'],
  ['Avenida São João', 'Av. Sao Joao, s/n', 'Avenida São João, s/n'],
  ['Rua Girassol', 'Rua Girassol Dourado, 77', 'Rua Girassol'],
  ['Rua Girassol', 'Rua Harmonia, 77', 'Rua Girassol'],
  ['Rua Girassol', '', 'Rua Girassol'],
  // The postal code of a small town names no street.
  ['', 'Rua Harmonia, 77', 'Rua Harmonia, 77'],
])('the street %o, typed as %o, becomes %o', (street, typed, address) =>
  expect(withTypedNumber(street, typed)).toBe(address),
);
