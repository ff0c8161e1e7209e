import type { Type } from '@angular/core';
import type { Area, BackgroundWork } from '#core/navigation/area';
import { contactDetails } from './details/pages';
import { contactForms } from './form/pages';
import { leadLists } from './leads/pages';
import { contactLists } from './list/pages';

type Work = Promise<Type<BackgroundWork>>;

export const contacts: Area = {
  screens: [...contactLists, ...leadLists, ...contactDetails, ...contactForms],
  menu: [
    { title: 'leads', name: 'leads-page', icon: 'person_search', place: 16, row: 'counter', offline: true },
    { title: 'contacts', name: 'contacts-page', icon: 'people', place: 20, row: 'counter', offline: true },
  ],
  background: [
    (): Work => import('./list/pending-contacts.service').then((m) => m.PendingContacts),
    (): Work => import('./contacts-upkeep.service').then((m) => m.ContactsUpkeep),
  ],
};
