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

/** The parts that contacts can have in a property; each is also the key of its words. Every call gives a list of its own. */
export function getPropertyLinkTypes(): { name: PropertyLinkType }[] {
  return KINDS.map((name) => ({ name }));
}
