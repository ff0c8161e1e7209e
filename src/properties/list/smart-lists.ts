/*
 * Lists the smart lists of the properties page and answers two questions about their keys: whether
 * a key means buildings, and which title it has. `titleOf` looks keys up in the same catalogue,
 * after it has dealt with the building keys.
 */
import type { SmartListEntry } from '#widgets/smart-lists/smart-list-catalog.service';

/** This entry opens the partners' proposals instead of a list. */
export const PROPOSALS = 'pendings';

/**
 * `filter` is the key and `name` the title, and they can differ: 'out_of_date' is titled
 * 'out_of_date_90_days'. `count` holds the name of a counter, not a number.
 */
export const smartLists: readonly SmartListEntry[] = [
  { filter: 'all', name: 'all' },
  { filter: 'buildings', name: 'buildings' },
  { filter: 'all_property_available', name: 'all_property_available' },
  { filter: 'my_properties', name: 'my_properties' },
  { filter: 'new_properties', name: 'new_properties', description: 'new_description' },
  { filter: 'pending', name: 'pending', description: 'pending_description', count: 'countPending' },
  { filter: 'updated_by_owner', name: 'updated_by_owner', count: 'propertyReview' },
  { filter: PROPOSALS, name: 'partnership_proposals', count: 'proposalsPending' },
  { filter: 'out_of_date', name: 'out_of_date_90_days' },
  { filter: 'properties_with_plaque', name: 'properties_with_plaque' },
  { filter: 'site_publish', name: 'properties_on_site' },
  { filter: 'site_no_publish', name: 'properties_off_site' },
  { filter: 'properties_without_photos', name: 'properties_without_photos' },
  { filter: 'unavailable_properties', name: 'unavailable_properties', description: 'unavailable_description' },
  { filter: 'inactives', name: 'inactives' },
];

/**
 * 'all_buildings' has no entry in `smartLists`, so it is known only here.
 */
export const showsBuildings = (key: string): boolean => key === 'buildings' || key === 'all_buildings';

/** The translation key of the list's title. */
export function titleOf(key: string): string {
  // Comes before the lookup, or 'all_buildings' would get the title 'properties'.
  if (showsBuildings(key)) return 'buildings';
  // Both 'all' and an unknown key end at 'properties', while 'site_publish' gives
  // 'properties_on_site'.
  return (key !== 'all' && smartLists.find(({ filter }) => filter === key)?.name) || 'properties';
}
