import { foldAccents } from '#core/texts/fold-accents';
import type { Services } from '#local/services';
import { followsNames } from '#local/settings/renames';
import type { Conditions } from '#local/store/conditions';
import { propertyRecords, type StoredProperty } from './property-records.ts';

/** Properties call their kind, their features and their neighborhood by name, so a new one reaches them. */
export function letPropertiesFollow(services: Services): void {
  followsNames(services, ({ database, kind, from, to, entry }) => {
    const change = (where: Conditions, changes: (property: StoredProperty) => Partial<StoredProperty>): void => {
      const records = propertyRecords(services);
      for (const property of records.all(database, where)) records.update(database, property.db_id, changes(property));
    };
    if (kind === 'property_type' && 'finality' in entry)
      change({ type: from, finality: String(entry.finality) }, () => ({ property_type: to }));
    if (kind === 'property_feature')
      change({ features: { has: String(entry.db_id) } }, ({ features }) => ({
        features: features.map((feature) => (feature.db_id === entry.db_id ? { ...feature, name: to } : feature)),
      }));
    if (kind === 'neighborhood' && 'city' in entry)
      change({ neighborhood: foldAccents(from), city: foldAccents((entry.city as { name: string }).name) }, () => ({
        neighborhood: to,
      }));
  });
}
