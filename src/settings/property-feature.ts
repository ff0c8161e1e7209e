import { fill } from '#core/utils/fill';

/** A feature of properties, such as a pool, and the types of use that it is offered for. */
export interface PropertyFeature {
  /** Null until the feature is stored. */
  db_id: number | null;
  /** In the agency's language. */
  name: string;
  active: boolean;
  type_commercial: boolean;
  type_residential: boolean;
  type_rural: boolean;
}

/** The features by category, in the server's order: "Imóvel", "Áreas Comuns", "Outros". */
export type PropertyFeatureGroups = Record<string, PropertyFeature[]>;

export function fillPropertyFeature(feature: Partial<PropertyFeature> = {}): PropertyFeature {
  return fill<PropertyFeature>(
    { db_id: null, name: '', active: true, type_commercial: false, type_residential: false, type_rural: false },
    feature,
  );
}
