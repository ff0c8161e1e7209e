/*
 * Lists the screens around a deal, each imported only when it is first loaded. The deal page alone
 * has an address, whose database part may be left out; the others go by name.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const dealPages: ScreenEntry[] = [
  {
    name: 'deal/details',
    address: 'deal/:deal_id/:deal_database?',
    load: () => import('./deal-details.page').then((m) => m.DealDetailsPage),
  },
  {
    name: 'DealLinkFormComponent',
    load: () => import('./links/deal-link-form.component').then((m) => m.DealLinkFormComponent),
  },
  { name: 'DealRevisionPage', load: () => import('./deal-revision.page').then((m) => m.DealRevisionPage) },
  {
    name: 'LostReasonFormComponent',
    load: () => import('./lost-reason/lost-reason-form.component').then((m) => m.LostReasonFormComponent),
  },
];
