import { allFields } from '#core/fields/custom-field';
import type { Property, SentProperty } from './property';
import type { PropertySearch, SentPropertySearch } from './property-search';

/** The record as it is sent, with features, fields and photos as flat lists. */
export function prepareFlexibleFields(property: Partial<Property>): SentProperty {
  const { features, fields, photos, ...sent } = property;
  return {
    ...sent,
    ...(features && {
      features_values: Object.values(features)
        .flat()
        .map(({ db_id, name }) => ({ db_id, name })),
    }),
    ...(fields && { field_values: allFields(fields).map(({ field_id, value }) => ({ field_id, value })) }),
    ...(photos && { photos: Object.values(photos).flat() }),
  };
}

/** The search as it is sent, with the chosen features as one list. */
export function prepareFeaturesSelectedForSearch({ features, ...search }: PropertySearch): SentPropertySearch {
  if (!features) return search;
  const chosen = Object.values(features).flat();
  return { ...search, features: chosen.map(({ db_id, name }) => ({ db_id, name })) };
}
