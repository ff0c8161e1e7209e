import { foldAccents } from '#core/texts/fold-accents';
import type { Services } from '#local/services';
import { registerRenames, type Renaming } from '#local/settings/renames';
import type { Conditions } from '#local/store/conditions';
import { propertyRecords, type StoredProperty } from './property-records.ts';

/** The city of a renamed neighborhood, as other cities may have one of the same name. */
export const cityOf = ({ entry }: Renaming): string => ('city' in entry ? (entry.city as { name: string }).name : '');

/** The changes that a renaming in the settings makes to a property. */
export function renamedInProperty(property: StoredProperty, renaming: Renaming): Partial<StoredProperty> {
  const { kind, from, to, entry } = renaming;
  const { property_type, finality, neighborhood, city, features } = property;
  if (kind === 'property_type' && 'finality' in entry)
    return property_type === from && finality === entry.finality ? { property_type: to } : {};
  if (kind === 'property_feature')
    return {
      features: features.map((feature) => (feature.db_id === entry.db_id ? { ...feature, name: to } : feature)),
    };
  const isThere =
    kind === 'neighborhood' &&
    foldAccents(neighborhood) === foldAccents(from) &&
    foldAccents(city) === foldAccents(cityOf(renaming));
  return isThere ? { neighborhood: to } : {};
}

/** Properties store the names of their type, features and neighborhood, so a renaming must update them. */
export function letPropertiesFollow(services: Services): void {
  const records = propertyRecords(services);
  registerRenames(services, (renaming) => {
    const { database, kind, from, entry } = renaming;
    const where: Record<string, Conditions> = {
      property_type: { type: from },
      property_feature: { features: { has: String(entry.db_id) } },
      neighborhood: { neighborhood: foldAccents(from), city: foldAccents(cityOf(renaming)) },
    };
    for (const property of where[kind] ? records.all(database, where[kind]) : [])
      records.update(database, property.db_id, renamedInProperty(property, renaming));
  });
}
