import { foldAccents } from '#core/texts/fold-accents';
import { priceOf } from '../asked-price.ts';
import type { DealInterest } from '#deals/deal-enums';
import type { StoredProperty } from '#local/properties/property-records';
import type { StoredDeal, StoredProfile } from '../deal-records.ts';
import type { StoredRotation } from './rotation-records.ts';

/** The next user after `last`. Skips users who no longer work here. */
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

/** The interests that a property serves: those for which it has a price. */
function interestsIn(property: StoredProperty): DealInterest[] {
  return (['buy', 'rent', 'vacation_rental'] as const).filter((interest) => priceOf(property, interest) > 0);
}

const fitsPrice = (rule: Criteria, property: StoredProperty, interest: DealInterest): boolean =>
  between(priceOf(property, interest), rule);

/** The interest of a rotation's new deal. Users may also assign leads to rotations that don't accept their property. */
export function interestOfLead(rule: Criteria, property?: StoredProperty): DealInterest {
  const offered = property ? interestsIn(property) : [];
  const wanted = offered.filter((one) => among(rule.interest, one));
  const accepted = property && wanted.find((one) => fitsPrice(rule, property, one));
  return accepted ?? wanted[0] ?? offered[0] ?? (rule.interest as DealInterest[])[0] ?? 'buy';
}

/** Whether a rule is limited to certain properties, apart from their price. */
function asksForProperties(rule: Criteria): boolean {
  const { codes, buildings, neighborhoods, cities, property_types, property_features } = rule;
  return [codes, buildings, neighborhoods, cities, property_types, property_features].some((list) => list.length);
}

function takesProperty(rule: Criteria, property: StoredProperty): boolean {
  const { neighborhood, city, features } = property;
  return (
    among(rule.codes, property.code) &&
    among(rule.buildings, property.building_name) &&
    (among(rule.neighborhoods, neighborhood) || among(rule.neighborhoods, `${neighborhood}, ${city}`)) &&
    among(rule.cities, city) &&
    among(rule.property_types, property.property_type) &&
    rule.property_features.every((feature) => features.some((own) => own.db_id === feature.db_id))
  );
}

/** Whether a search profile matches the rule. Rules for single properties or buildings match none. */
function takesWish(rule: Criteria, { type, neighborhoods, cities, features }: StoredProfile): boolean {
  const towns = [...cities, ...neighborhoods.map((place) => place.split(', ').at(-1)!)];
  const wanted = Object.values(features).flat();
  return (
    !rule.codes.length &&
    !rule.buildings.length &&
    (!rule.neighborhoods.length || neighborhoods.some((place) => among(rule.neighborhoods, place))) &&
    (!rule.cities.length || towns.some((town) => among(rule.cities, town))) &&
    among(rule.property_types, type) &&
    rule.property_features.every((feature) => wanted.some((own) => own.db_id === feature.db_id))
  );
}

/** Whether a rotation accepts a lead from this source, with the property that the lead has asked about. */
export function takesLead(rule: Criteria, source: string, property?: StoredProperty): boolean {
  if (!among(rule.media_sources, source)) return false;
  if (!property) return !asksForProperties(rule) && !rule.initial_value && !rule.final_value;
  const wanted = interestsIn(property).filter((one) => among(rule.interest, one));
  return wanted.some((one) => fitsPrice(rule, property, one)) && takesProperty(rule, property);
}

/** Whether a redistribution applies to a deal with these properties. */
export function takesDeal(
  rule: Criteria,
  { interest, value, profile }: Pick<StoredDeal, 'interest' | 'value' | 'profile'>,
  properties: () => readonly StoredProperty[],
): boolean {
  if (!among(rule.interest, interest) || !between(value, rule)) return false;
  return (
    !asksForProperties(rule) ||
    profile.some((wish) => takesWish(rule, wish)) ||
    properties().some((property) => takesProperty(rule, property))
  );
}
