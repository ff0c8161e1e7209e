import type { Area } from '#core/navigation/area';
import { reportScreens } from './list/pages';

export const reports: Area = {
  screens: [
    { name: 'home', address: 'home', load: () => import('./home/home.page').then((m) => m.HomePage) },
    ...reportScreens,
  ],
};
