import { foldAccents } from '#core/texts/fold-accents';
import type { DealInterest } from '#deals/deal-enums';
import type { StoredProperty } from '#local/properties/property-records';
import type { StoredDeal } from '../deal-records.ts';
import { priceOf } from '../matching.ts';
import type { StoredRotation } from './rotation-records.ts';

/** Whose turn it is after the last one; those who no longer work here are passed over. */
export function nextUser(users: readonly string[], last: string, works: (uid: string) => boolean): string | undefined {
  const at = users.indexOf(last) + 1;
  return [...users.slice(at), ...users.slice(0, at)].find(works);
}

type Criteria = Pick<
  StoredRotation,
  | 'media_sources'
  | 'interest'
  | 'property_types'
  | 'codes'
  | 'buildings'
  | 'neighborhoods'
  | 'cities'
  | 'initial_value'
  | 'final_value'
  | 'property_features'
>;

const among = (list: readonly string[], value: string): boolean =>
  !list.length || list.some((entry) => foldAccents(entry) === foldAccents(value));
const between = (value: number, { initial_value, final_value }: Criteria): boolean =>
  (!initial_value || value >= initial_value) && (!final_value || value <= final_value);

/** What somebody can do with a property. */
export function interestsIn(property: StoredProperty): DealInterest[] {
  return (['buy', 'rent', 'vacation_rental'] as const).filter((interest) => priceOf(property, interest) > 0);
}

/** Whether a rotation takes a lead from this source that has asked for this property, or for none. */
export function takesLead(rule: Criteria, source: string, property?: StoredProperty): boolean {
  if (!among(rule.media_sources, source)) return false;
  const { codes, buildings, neighborhoods, cities, property_types, property_features: features, interest } = rule;
  const asks =
    [codes, buildings, neighborhoods, cities, property_types, features].some((list) => list.length) ||
    !!rule.initial_value ||
    !!rule.final_value;
  if (!property) return !asks;
  const wanted = interestsIn(property).filter((one) => among(interest, one));
  return (
    wanted.some((one) => between(priceOf(property, one), rule)) &&
    among(codes, property.code) &&
    among(buildings, property.building_name) &&
    (among(neighborhoods, property.neighborhood) ||
      among(neighborhoods, `${property.neighborhood}, ${property.city}`)) &&
    among(cities, property.city) &&
    among(property_types, property.property_type) &&
    features.every((feature) => property.features.some((own) => own.db_id === feature.db_id))
  );
}

/** Whether a redistribution hands on a deal like this. */
export function takesDeal(
  rule: Criteria,
  { interest, value, profile }: Pick<StoredDeal, 'interest' | 'value' | 'profile'>,
): boolean {
  return (
    among(rule.interest, interest) &&
    between(value, rule) &&
    (!rule.property_types.length || profile.some((one) => among(rule.property_types, one.type)))
  );
}
