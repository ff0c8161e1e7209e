const KINDS = [
  'realtor',
  'listing broker',
  'photographer',
  'indicator',
  'property inspector',
  'janitor',
  'condo manager',
] as const;
export type PropertyLinkType = (typeof KINDS)[number];

/** The roles of contacts linked to a property, which are also translation keys. Each call returns a new list. */
export function getPropertyLinkTypes(): { name: PropertyLinkType }[] {
  return KINDS.map((name) => ({ name }));
}
