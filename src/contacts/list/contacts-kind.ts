/*
 * Describes the list of contacts to the code that it shares with the list of leads: its smart
 * lists, texts, stored choice and forms for adding.
 */
import { textChoice } from '#core/choices/local-choices';
import { ParentNameEnum } from '../contact-enums';
import type { ListKind } from './list-kind';

/**
 * As there is no contactType, the kind adds no type to requests, and ContactRows writes the order
 * of the smart list into the filter.
 */
export const contactsKind: ListKind = {
  source: 'contacts',
  smartList: textChoice('contact_smart_filter', 'agency'),
  // For 'pending' and 'new_contacts', orderOf ignores the order in the filter.
  smartLists: () => [
    { filter: 'all', name: 'all' },
    { filter: 'pending', name: 'pending', description: 'pending_description', count: 'countPending' },
    { filter: 'new_contacts', name: 'new_contacts', description: 'new_description' },
    { filter: 'favorites', name: 'favorites' },
    { filter: 'birthdays_month', name: 'birthdays_month' },
    { filter: 'without_manager', name: 'without_manager' },
    { filter: 'out_of_date_90_days', name: 'out_of_date_90_days' },
    { filter: 'inactives', name: 'inactives' },
  ],
  failed: 'get_contacts_error',
  empty: 'no_contacts',
  choose: 'choose_contact',
  add: [
    {
      name: 'person',
      icon: 'person',
      form: 'PersonAddModalComponent',
      params: { parentName: ParentNameEnum.contacts },
      type: 'person',
    },
    { name: 'organization', icon: 'business', form: 'OrganizationAddModalComponent', type: 'organization' },
  ],
};
