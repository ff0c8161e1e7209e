/*
 * Finds the stored agency country in the phone field's country list.
 */
import { readChoice } from '#core/choices/local-choices';
import { agencyCountry } from '#core/choices/shared-choices';
import { isCountry } from '#core/places/country';
import { countries, type Country } from '#widgets/fields/phone/countries';

/** The default country of new phones: the agency's. */
export function homeCountry(): Country {
  const stored = readChoice(agencyCountry);
  // With nothing stored or no match, the first entry of `countries` is used.
  return (stored && countries.find(({ alpha2Code }) => isCountry(stored, alpha2Code))) || countries[0]!;
}
