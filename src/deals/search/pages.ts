/*
 * Registers two deal search screens by name, each with a dynamic import that fetches its code when
 * load is called.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const dealSearches: ScreenEntry[] = [
  { name: 'DealSearchComponent', load: () => import('./deal-search.component').then((m) => m.DealSearchComponent) },
  {
    name: 'DealsMatchingProfileComponent',
    load: () => import('./deals-matching-profile.component').then((m) => m.DealsMatchingProfileComponent),
  },
];
