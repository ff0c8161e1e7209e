/*
 * Joins the screens of all contact sections and two background works into one area.
 */
import type { Type } from '@angular/core';
import type { Area, BackgroundWork } from '#core/navigation/area';
import { contactDetails } from './details/pages';
import { contactForms } from './form/pages';
import { leadLists } from './leads/pages';
import { contactLists } from './list/pages';

/**
 * Makes the compiler check that each import yields a class that implements `BackgroundWork`.
 */
type Work = Promise<Type<BackgroundWork>>;

export const contacts: Area = {
  screens: [...contactLists, ...leadLists, ...contactDetails, ...contactForms],
  background: [
    (): Work => import('./list/pending-contacts.service').then((m) => m.PendingContacts),
    (): Work => import('./contacts-upkeep.service').then((m) => m.ContactsUpkeep),
  ],
};
