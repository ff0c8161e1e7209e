import type { ScreenEntry } from '#core/navigation/area';

export const profileScreens: ScreenEntry[] = [
  { name: 'ProfileFormComponent', load: () => import('./profile-form.component').then((m) => m.ProfileFormComponent) },
  {
    name: 'deal/details/property-details',
    load: () => import('./deal-property-profile.page').then((m) => m.DealPropertyProfilePage),
  },
  {
    name: 'DealProfileSelectComponent',
    load: () => import('./deal-profile-select.component').then((m) => m.DealProfileSelectComponent),
  },
];
