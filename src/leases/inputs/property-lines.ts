import type { Property } from '#properties/property';

type Place = Partial<Pick<Property, 'address' | 'address_complement' | 'zipcode' | 'neighborhood' | 'city' | 'state'>>;

/** Joins the parts that aren't empty. */
export const joined = (between: string, ...parts: (string | null | undefined)[]): string =>
  parts.filter(Boolean).join(between);

/** "Rua Augusta, 1200 - ap. 31" */
export const streetOf = (property: Place | null | undefined): string =>
  joined(' - ', property?.address, property?.address_complement);

/** "01310-100 - Bela Vista, São Paulo - SP". Each part keeps its separator if the next one is missing. */
export function placeOf(property: Place | null | undefined): string {
  const { zipcode, neighborhood, city, state } = property ?? {};
  return joined(' ', zipcode && `${zipcode} -`, neighborhood && `${neighborhood},`, city && `${city} -`, state);
}
