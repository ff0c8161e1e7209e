import { fill } from '#core/utils/fill';

export const propertyFinalities = ['residential', 'commercial', 'rural'] as const;
export type PropertyFinality = (typeof propertyFinalities)[number];

/** A type of property that the agency works with. */
export interface PropertyType {
  /** Null until the type is stored. */
  db_id: number | null;
  /** The name. It is translated if there is a text for it. */
  type: string;
  finality: PropertyFinality;
  active: boolean;
}

export function fillPropertyType(type: Partial<PropertyType> = {}): PropertyType {
  return fill<PropertyType>({ db_id: null, type: '', finality: 'residential', active: true }, type);
}
