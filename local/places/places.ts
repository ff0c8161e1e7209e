/*
 * Answers address searches from a list of streets that is built once, when the module loads, from
 * the demo neighborhoods. Names are compared as words without accents or punctuation, postal codes
 * by their digits. A search hands out ids made of a street's index and the house number, and the
 * route for a single place turns such an id back into the same address and position.
 */
import { digitsOf } from '#core/texts/digits';
import type { Position } from '#platform/maps/maps';
import type { Place, PlacePrediction, StreetAddress } from '#platform/places/places';
import { foldAccents } from '#core/texts/fold-accents';
import { demoPlaces } from '#local/properties/demo/demo-places';
import { refuse } from '#local/refusal';
import type { LocalArea } from '#local/services';

/**
 * Six decimals remove the noise that floating-point sums leave behind.
 */
const degrees = (value: number): number => Number(value.toFixed(6));

/** The streets of the demo data. Real installations use an address service. */
const streets: readonly Place[] = demoPlaces.flatMap(({ neighborhood, streets, ...middle }) =>
  streets.map(([address, zip_code], i) => ({
    address,
    neighborhood,
    zip_code,
    city: 'São Paulo',
    state: 'SP',
    country: 'Brasil',
    // Spread around the neighborhood's centre.
    latitude: degrees(middle.latitude + (i - 1) * 0.002),
    longitude: middle.longitude,
  })),
);

const words = (text: string): string[] =>
  foldAccents(text)
    .split(/[\s,.-]+/)
    .filter(Boolean);

const same = (a: string, b: string): boolean => words(a).join() === words(b).join();
/**
 * Reversed because a Map keeps the last entry for a key: if two streets share a name, the earlier
 * one wins.
 */
const streetsByName = new Map(streets.toReversed().map((street) => [words(street.address).join(), street]));

function splitStreet(text: string): { name: string; number: string } {
  // "Rua Girassol, 120" gives the number 120 and the name "Rua Girassol,", whose comma words()
  // drops later. Without a match the whole text is the name.
  const [, name = text, number = ''] = /^(.*\D)[\s,]+(\d{1,5})\b/.exec(text) ?? [];
  return { name, number };
}

/** Finds streets by name or postal code. A house number in the text is kept in the results. */
function findPlaces(text: string): PlacePrediction[] {
  const zipCode = /^\s*\d{5}-?\d{0,3}\s*$/.test(text) ? digitsOf(text) : '';
  const { name, number } = splitStreet(text);
  const wanted = words(name);
  return streets.flatMap((street, i) => {
    const known = words(`${street.address} ${street.neighborhood}`);
    // Each typed word must begin some word of the street or neighborhood, in any order. The length
    // check matters because every() is true for an empty list.
    const fits = zipCode
      ? street.zip_code.replace('-', '').startsWith(zipCode)
      : wanted.length > 0 && wanted.every((word) => known.some((other) => other.startsWith(word)));
    const { address, neighborhood, city, state } = withNumber(street, number);
    return fits ? { place_id: `${i}-${number}`, description: `${address} - ${neighborhood}, ${city} - ${state}` } : [];
  });
}

function withNumber(street: Place, number: string): Place {
  if (!number) return street;
  // Number 120 moves the point by (120 - 1000) * 0.000005 = -0.0044 degrees; number 1000 stays on
  // the centre.
  const longitude = degrees(street.longitude + ((Number(number) % 2000) - 1000) * 0.000005);
  return { ...street, address: `${street.address}, ${number}`, longitude };
}

const byPostalCode = (code: string): Place | undefined =>
  streets.find((street) => digitsOf(street.zip_code) === digitsOf(code));

/** The position of the street, else of the postal code, else the neighborhood's centre. */
export function locate(given: Partial<StreetAddress>): Position | null {
  const { address = '', neighborhood = '', city = '', zip_code = '' } = given;
  const { name, number } = splitStreet(address);
  if (city && !same(city, 'São Paulo')) return null;
  const street = streetsByName.get(words(name).join()) ?? byPostalCode(zip_code);
  // The house number shifts a street's position, but not a neighborhood's centre.
  const found = street ? withNumber(street, number) : demoPlaces.find((one) => same(one.neighborhood, neighborhood));
  return found ? { latitude: found.latitude, longitude: found.longitude } : null;
}

export const places: LocalArea = {
  register({ api }) {
    api.public('GET', '/places', ({ query }) => findPlaces(query['text'] ?? '').slice(0, 5));
    api.public('GET', '/places/position', ({ query }) => ({ position: locate(query) }));
    api.public('GET', '/places/postal-code/:code', ({ params }) => ({
      place: byPostalCode(params['code'] ?? '') ?? null,
    }));
    api.public('GET', '/places/:id', ({ params }) => {
      // "4-120" is the fifth street with number 120. An index outside the list ends in a 404.
      const [street = '', number = ''] = (params['id'] ?? '').split('-');
      return withNumber(streets[Number(street)] ?? refuse(404, 'Not found'), number);
    });
  },
};
