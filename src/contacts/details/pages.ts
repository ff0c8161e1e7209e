import type { ScreenEntry } from '#core/navigation/area';

/** Details as screens of their own, for records that stand in no list, such as those of the history. */
export const contactDetails: ScreenEntry[] = [
  {
    name: 'PersonDetailsComponent',
    load: () => import('./person-details.component').then((m) => m.PersonDetailsComponent),
  },
  {
    name: 'OrganizationDetailsComponent',
    load: () => import('./organization-details.component').then((m) => m.OrganizationDetailsComponent),
  },
];
