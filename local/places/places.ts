import type { Place, PlacePrediction } from '#platform/places/places';
import { foldAccents } from '#core/texts/fold-accents';
import { demoPlaces } from '#local/properties/demo/demo-places';
import { refuse } from '#local/refusal';
import type { LocalArea } from '#local/services';

/** The streets that the demo agencies work in; a real installation asks a service that knows them all. */
const streets: readonly Place[] = demoPlaces.flatMap(({ neighborhood, streets }) =>
  streets.map(([address, zip_code]) => ({
    address,
    neighborhood,
    zip_code,
    city: 'São Paulo',
    state: 'SP',
    country: 'Brasil',
  })),
);

const words = (text: string): string[] =>
  foldAccents(text)
    .split(/[\s,.-]+/)
    .filter(Boolean);

/** Finds streets by their name or postal code. A number behind the street's name stays with it. */
export function findPlaces(text: string): PlacePrediction[] {
  const zipCode = /^\s*\d{5}-?\d{0,3}\s*$/.test(text) ? text.replace(/\D/g, '') : '';
  const [, name = text, number = ''] = /^(.*\D)[\s,]+(\d{1,5})\b/.exec(text) ?? [];
  const wanted = words(name);
  return streets.flatMap((street, i) => {
    const known = words(`${street.address} ${street.neighborhood}`);
    const fits = zipCode
      ? street.zip_code.replace('-', '').startsWith(zipCode)
      : wanted.length > 0 && wanted.every((word) => known.some((other) => other.startsWith(word)));
    const { address, neighborhood, city, state } = withNumber(street, number);
    return fits ? { place_id: `${i}-${number}`, description: `${address} - ${neighborhood}, ${city} - ${state}` } : [];
  });
}

function withNumber(street: Place, number: string): Place {
  return number ? { ...street, address: `${street.address}, ${number}` } : street;
}

export const places: LocalArea = {
  register({ api }) {
    api.public('GET', '/places', ({ query }) => findPlaces(query['text'] ?? '').slice(0, 5));
    api.public('GET', '/places/:id', ({ params }) => {
      const [street = '', number = ''] = (params['id'] ?? '').split('-');
      return withNumber(streets[Number(street)] ?? refuse(404, 'Not found'), number);
    });
  },
};
