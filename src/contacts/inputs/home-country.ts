import { readChoice } from '#core/choices/local-choices';
import { agencyCountry } from '#core/choices/shared-choices';
import { countries, type Country } from '#widgets/fields/phone/countries';

const LANGUAGES = ['pt-BR', 'en-US', 'pt-PT'];

/** The country that a new phone is in: the agency's, whose record holds its code or its name in one of our languages. */
export function homeCountry(): Country {
  const stored = readChoice(agencyCountry)?.toLowerCase() ?? '';
  const names = LANGUAGES.map((language) => new Intl.DisplayNames(language, { type: 'region' }));
  const isHome = ({ alpha2Code }: Country): boolean =>
    alpha2Code === stored || names.some((name) => name.of(alpha2Code.toUpperCase())?.toLowerCase() === stored);
  return (stored && countries.find(isHome)) || countries[0]!;
}
