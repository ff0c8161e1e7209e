/*
 * Gathers the screens of this area: the home page, its settings and the news are declared here,
 * and those for reports are spread in from their own list.
 */
import type { Area } from '#core/navigation/area';
import { reportScreens } from './list/pages';

export const reports: Area = {
  screens: [
    { name: 'home', address: 'home', load: () => import('./home/home.page').then((m) => m.HomePage) },
    {
      name: 'dashboard-settings',
      load: () => import('./home/dashboard-settings.component').then((m) => m.DashboardSettingsComponent),
    },
    {
      name: 'KavoriUpdatesComponent',
      // This screen and the next come from one module, which is loaded once for both.
      load: () => import('./home/maker-pages.component').then((m) => m.KavoriUpdatesComponent),
    },
    {
      name: 'KavoriNewsDetailsComponent',
      load: () => import('./home/maker-pages.component').then((m) => m.KavoriNewsDetailsComponent),
    },
    ...reportScreens,
  ],
};
