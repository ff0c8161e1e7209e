import type { ScreenEntry } from '#core/navigation/area';

/** Details as separate screens, for records that are in no list, such as revisions. */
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
