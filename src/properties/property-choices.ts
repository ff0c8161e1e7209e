import { recordChoice, textChoice } from '#core/choices/local-choices';
import type { PropertySearch } from './property-search';

/** The smart list with which the properties page opens. Other screens set it before they open the page. */
export const propertySmartFilter = textChoice('property_smart_filter', 'agency');
/** "false" limits that list to the user's own properties, the next time the page opens. */
export const allBrokers = textChoice('all_brokers', 'agency');
/** The last search, with which the page opens if no smart list was chosen since. */
export const propertyFilter = recordChoice<PropertySearch>('property_filter', 'agency');
