import { recordChoice, textChoice } from '#core/choices/local-choices';
import type { PropertySearch } from './property-search';

/** The smart list that the properties open on. Other screens write it before they open them. */
export const propertySmartFilter = textChoice('property_smart_filter', 'agency');
/** "false" narrows that list to the user's own properties, for one visit. */
export const allBrokers = textChoice('all_brokers', 'agency');
/** The last search, which the properties open on when no smart list was chosen since. */
export const propertyFilter = recordChoice<PropertySearch>('property_filter', 'agency');
