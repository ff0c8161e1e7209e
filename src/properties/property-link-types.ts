import type { PropertyLinkType } from './property';

const KINDS: readonly PropertyLinkType[] = [
  'realtor',
  'listing broker',
  'photographer',
  'indicator',
  'property inspector',
  'janitor',
  'condo manager',
];

/** The roles of contacts linked to a property, which are also translation keys. Each call returns a new list. */
export function getPropertyLinkTypes(): { name: PropertyLinkType }[] {
  return KINDS.map((name) => ({ name }));
}
