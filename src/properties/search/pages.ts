/*
 * Registers screens under the names they are opened by, each with a dynamic import, so that
 * listing them here doesn't load their components.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const propertyPickers: ScreenEntry[] = [
  {
    name: 'SearchProperties',
    load: () => import('./search-properties.component').then((m) => m.SearchPropertiesComponent),
  },
  {
    name: 'ProfileMatchingPropertiesComponent',
    load: () => import('./profile-matching-properties.component').then((m) => m.ProfileMatchingPropertiesComponent),
  },
  {
    name: 'PropertyListModalComponent',
    load: () => import('./property-list-modal.component').then((m) => m.PropertyListModalComponent),
  },
];
