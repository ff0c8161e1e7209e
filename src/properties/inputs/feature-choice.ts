import type { PropertyFeature, PropertyFeatureGroups } from '#settings/property-feature';
import type { PropertyFinality } from '#settings/property-type';

/** A chosen feature. Those of a property or a search may have more fields. */
export type ChosenFeature = Pick<PropertyFeature, 'name'> & { db_id: number | string | null; checked?: boolean };

/** The catalogue's entries for chosen features, found by name within their category. */
export function namedIn(catalogue: PropertyFeatureGroups, chosen: Record<string, ChosenFeature[]>): PropertyFeature[] {
  return Object.entries(catalogue).flatMap(([category, features]) =>
    features.filter(({ name }) => chosen[category]?.some((feature) => feature.name === name)),
  );
}

/** The catalogue's entries for a list of features, found by key in any category. */
export function keyedIn(catalogue: PropertyFeatureGroups, chosen: readonly ChosenFeature[]): PropertyFeature[] {
  const keys = new Set(chosen.map(({ db_id }) => String(db_id)));
  return Object.values(catalogue).flatMap((features) => features.filter(({ db_id }) => keys.has(String(db_id))));
}

/** The features for a kind of property. Chosen ones are always included, so that the user can remove them. */
export function offeredFor(
  catalogue: PropertyFeatureGroups,
  finality: PropertyFinality | '' | undefined,
  chosen: Record<string, ChosenFeature[]> = {},
): PropertyFeatureGroups {
  if (!finality) return catalogue;
  const kept = new Set(namedIn(catalogue, chosen));
  return Object.fromEntries(
    Object.entries(catalogue).map(([category, features]) => [
      category,
      features.filter((one) => one[`type_${finality}`] || kept.has(one)),
    ]),
  );
}

/** Groups the picker's result by the catalogue's categories. Categories without a choice are empty lists. */
export function featuresByCategory(
  catalogue: PropertyFeatureGroups,
  chosen: readonly ChosenFeature[],
): PropertyFeatureGroups {
  const found = new Set(keyedIn(catalogue, chosen));
  return Object.fromEntries(
    Object.entries(catalogue).map(([category, features]) => [category, features.filter((one) => found.has(one))]),
  );
}

export interface FeatureGroup {
  category: string;
  features: readonly Pick<PropertyFeature, 'name'>[];
}

/** The categories with their features, with at most `limit` features in all. Empty ones are left out unless `all`. */
export function featureGroups(
  list: PropertyFeatureGroups | null | undefined,
  limit = Infinity,
  all = false,
): FeatureGroup[] {
  const groups: FeatureGroup[] = [];
  let room = limit;
  for (const [category, listed] of Object.entries(list ?? {})) {
    if (category === 'accessLevel' || room <= 0) continue;
    const features = listed.slice(0, room);
    room -= features.length;
    if (features.length || all) groups.push({ category, features });
  }
  return groups;
}
