/*
 * Settings that make the shared contact list show leads: the source, the smart lists on offer, the
 * texts for failed, empty and unchosen states, and the form that adds a lead. `LeadsPage` hands
 * them to its `ContactRows`.
 */
import { textChoice } from '#core/choices/local-choices';
import { ParentNameEnum } from '../contact-enums';
import type { ListKind } from '../list/list-kind';

export const leadsKind: ListKind = {
  source: 'leads',
  contactType: 'lead',
  smartList: textChoice('lead_smart_filter', 'agency'),
  // Each call builds a new array, so callers don't share one.
  smartLists: () => [
    { filter: 'all', name: 'all' },
    { filter: 'pending', name: 'pending', description: 'pending_description', count: 'countPending' },
    { filter: 'new_leads', name: 'new_leads', description: 'new_description' },
    { filter: 'favorites', name: 'favorites' },
    { filter: 'without_manager', name: 'without_manager' },
    { filter: 'out_of_date_90_days', name: 'out_of_date_90_days' },
    { filter: 'inactives', name: 'inactives' },
  ],
  failed: 'lead_get_error',
  empty: 'no_leads',
  choose: 'choose_lead',
  add: [
    {
      name: 'lead',
      icon: 'person_search',
      form: 'LeadAddModalComponent',
      params: { parentName: ParentNameEnum.leads },
      type: 'lead',
    },
  ],
};
