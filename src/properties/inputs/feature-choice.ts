import type { PropertyFeature, PropertyFeatureGroups } from '#settings/property-feature';
import type { PropertyFinality } from '#settings/property-type';

/** A feature as a choice names it. Those that were chosen for a property or a search bring their other fields along. */
export type ChosenFeature = Pick<PropertyFeature, 'name'> & { db_id: number | string | null; checked?: boolean };

/** The catalogue's entries that a choice names: by their name within a category. */
export function namedIn(catalogue: PropertyFeatureGroups, chosen: Record<string, ChosenFeature[]>): PropertyFeature[] {
  return Object.entries(catalogue).flatMap(([category, features]) =>
    features.filter(({ name }) => chosen[category]?.some((feature) => feature.name === name)),
  );
}

/** The catalogue's entries that a list names: by their key, in any category. */
export function keyedIn(catalogue: PropertyFeatureGroups, chosen: readonly ChosenFeature[]): PropertyFeature[] {
  const keys = new Set(chosen.map(({ db_id }) => String(db_id)));
  return Object.values(catalogue).flatMap((features) => features.filter(({ db_id }) => keys.has(String(db_id))));
}

/** The part of the catalogue that fits a kind of property. What was chosen before stays, so that it can be taken off. */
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

/** What the picker has closed with, in the catalogue's categories. One in which nothing was chosen stays, empty. */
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

/** The categories with their features, up to so many features in all. */
export function featureGroups(list: PropertyFeatureGroups | null | undefined, limit = Infinity): FeatureGroup[] {
  const groups: FeatureGroup[] = [];
  let room = limit;
  for (const [category, all] of Object.entries(list ?? {})) {
    if (category === 'accessLevel') continue;
    const features = all.slice(0, room);
    room -= features.length;
    if (features.length) groups.push({ category, features });
  }
  return groups;
}
