/*
 * Describes the contact list screen, whose code is fetched once `load` runs.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const contactLists: ScreenEntry[] = [
  {
    name: 'contacts-page',
    address: 'contacts/:show?',
    load: () => import('./contacts.page').then((m) => m.ContactsPage),
  },
];
