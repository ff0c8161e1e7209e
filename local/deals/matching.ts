import { foldAccents } from '#core/texts/fold-accents';
import { priceOf } from './asked-price.ts';
import type { DealInterest } from '#deals/deal-enums';
import type { RadarRange } from '#deals/pipelines/pipeline';
import type { StoredProperty } from '#local/properties/property-records';
import type { SentPropertySearch } from '#properties/property-search';
import type { StoredProfile } from './deal-records.ts';

/** What a deal's contact looks for, with the deal's value. */
export interface Wish {
  interest: DealInterest;
  value: number;
  range: RadarRange;
  profile: StoredProfile;
}

/** Area units in square meters. */
const UNITS: Record<string, number> = { 'M²': 1, Sqft: 0.092903, Ac: 4046.856, Ha: 10_000, Alq: 24_200 };
const inMetres = (area: number, unit: string): number => area * (UNITS[unit] ?? 1);

/** The price range for a deal's value; undefined for deals without a value. */
export function priceRange({
  interest,
  value,
  range,
}: Pick<Wish, 'interest' | 'value' | 'range'>): { from: number; to: number } | undefined {
  // A stay's value is for all nights, a property's price for one.
  if (!value || interest === 'vacation_rental') return undefined;
  const [below, above] = interest === 'rent' ? [range.rent_min, range.rent_max] : [range.sale_min, range.sale_max];
  return { from: value * (1 - below / 100), to: value * (1 + above / 100) };
}

type Offered = Pick<StoredProperty, 'sale_value' | 'rental_value' | 'vacation_rental'>;
type Matched = Offered &
  Pick<
    StoredProperty,
    | 'property_type'
    | 'finality'
    | 'stage'
    | 'bedroom'
    | 'suite'
    | 'bathroom'
    | 'garage'
    | 'useful_area'
    | 'area'
    | 'lot_area'
    | 'measure_type'
    | 'neighborhood'
    | 'city'
    | 'features'
  >;

/** Whether a property matches the search. */
export function fitsWish(property: Matched, wish: Wish): boolean {
  const { profile } = wish;
  const price = priceOf(property, wish.interest);
  const range = priceRange(wish);
  if (!price || (range && (price < range.from || price > range.to))) return false;
  if (profile.type && profile.type !== property.property_type) return false;
  if (profile.finality && profile.finality !== property.finality) return false;
  if (profile.stage && profile.stage !== 'none' && profile.stage !== property.stage) return false;
  if ((['bedroom', 'suite', 'bathroom', 'garage'] as const).some((room) => (property[room] ?? 0) < profile[room]))
    return false;
  const area = property.useful_area || property.area || property.lot_area || 0;
  if (inMetres(area, property.measure_type) < inMetres(profile.minimum_area, profile.measure_type)) return false;
  const features = new Set(property.features.map((feature) => feature.db_id));
  return (
    Object.values(profile.features)
      .flat()
      .every((feature) => features.has(feature.db_id!)) && isWanted(property, profile)
  );
}

/**
 * A city means all its neighborhoods, unless some of them are listed too. A neighborhood that was typed without its city is
 * looked for in the listed cities, or everywhere.
 */
function isWanted(
  { neighborhood, city }: Pick<Matched, 'neighborhood' | 'city'>,
  { neighborhoods, cities }: StoredProfile,
): boolean {
  const [town, towns] = [foldAccents(city), cities.map(foldAccents).filter(Boolean)];
  const around = towns.length ? towns : [town];
  const places = neighborhoods
    .map(foldAccents)
    .filter(Boolean)
    .flatMap((place) => (place.includes(', ') ? place : around.map((one) => `${place}, ${one}`)));
  if (!places.length && !towns.length) return true;
  if (places.includes(`${foldAccents(neighborhood)}, ${town}`)) return true;
  return towns.includes(town) && !places.some((place) => place.endsWith(`, ${town}`));
}

/**
 * Converts the wish into a property search, for partners' properties. Leaves out the neighborhoods of cities that are
 * wanted as a whole.
 */
export function searchForWish(wish: Wish): SentPropertySearch {
  const { interest, profile } = wish;
  const price = priceRange(wish);
  const { type, finality, stage, bedroom, suite, bathroom, garage, minimum_area, measure_type, features } = profile;
  const places = profile.neighborhoods.map((place) => place.split(',').map((part) => part.trim()));
  const towns = new Set(places.map(([, town = '']) => town));
  const whole = !towns.has('') && profile.cities.some((city) => !towns.has(city));
  return {
    interest,
    fields: {
      finality,
      bedroom,
      suite,
      bathroom,
      garage,
      city: [...towns, ...profile.cities].filter(Boolean),
      ...(type && { property_type: type }),
      ...(stage && stage !== 'none' && { stage }),
      ...(minimum_area && { measure_type, useful_area: { min: minimum_area, max: 0 } }),
      ...(!whole && { neighborhood: places.map(([name = '']) => name) }),
    },
    ...(price && { value: { min: price.from, max: price.to } }),
    features: Object.values(features).flat(),
  };
}
