import { isCountry } from '#core/places/country';
import type { Neighborhood } from '#settings/neighborhood';
import type { Property } from '../../property';

export interface CountryRules {
  /** In Brazil the form offers the states and fills in the address by postal code. */
  inBrazil: boolean;
  zipcode: RegExp;
  /** The input mask of the postal code. */
  mask: string;
  /** Addresses in this country have no state. */
  disableInputUF: boolean;
}

const COUNTRIES: Record<string, Partial<CountryRules>> = {
  BR: { inBrazil: true, zipcode: /^\d{5}-?\d{3}$/, mask: 'postalCode' },
  PT: { zipcode: /^\d{4}-\d{3}$/, disableInputUF: true },
  US: { zipcode: /^\d{5}(-\d{4})?$/ },
};

export function countryRules(country: string): CountryRules {
  const code = Object.keys(COUNTRIES).find((one) => isCountry(country, one)) ?? '';
  return { inBrazil: false, zipcode: /./, mask: '', disableInputUF: false, ...COUNTRIES[code] };
}

export function isRegistered(
  known: readonly Neighborhood[],
  { neighborhood, city }: Pick<Property, 'neighborhood' | 'city'>,
): boolean {
  return known.some((one) => one.name.toLowerCase() === neighborhood.trim().toLowerCase() && one.city.name === city);
}
