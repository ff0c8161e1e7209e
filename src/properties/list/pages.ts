/*
 * Registers the properties page, whose code is imported when `load` is called.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const propertyLists: ScreenEntry[] = [
  {
    name: 'properties-page',
    address: 'properties/:code?/:database*/:member_database?',
    load: () => import('./properties.page').then((m) => m.PropertiesPage),
  },
];
