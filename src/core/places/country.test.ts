/*
 * Checks that stored country names match their code despite spaces, capitals or another language.
 */
import { isCountry } from './country';

it.each([
  ['Brasil', 'BR', true],
  [' BRAZIL', 'BR', true],
  ['br', 'BR', true],
  ['Estados Unidos', 'US', true],
  ['Guiné Equatorial', 'GN', false],
  ['', 'BR', false],
])('knows whether "%s" is %s', (stored, code, is) => expect(isCountry(stored, code)).toBe(is));
