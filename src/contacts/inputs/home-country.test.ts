/*
 * Checks the calling code of new phones for several stored agency countries: names in two
 * spellings, a two-letter code, and an empty value that gets the default.
 */
import { writeChoice } from '#core/choices/local-choices';
import { agencyCountry, userLanguage } from '#core/choices/shared-choices';
import { homeCountry } from './home-country';

it.each([
  ['Brasil', '+55'],
  ['Brazil', '+55'],
  ['Portugal', '+351'],
  ['United States', '+1'],
  ['UY', '+598'],
  ['', '+55'],
])('uses the country of an agency in "%s" for new phones: %s', (country, code) => {
  writeChoice(userLanguage, 'en-US');
  writeChoice(agencyCountry, country);
  expect(homeCountry().country_code).toBe(code);
});
