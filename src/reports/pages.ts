import type { Area } from '#core/navigation/area';

export const reports: Area = {
  screens: [{ name: 'home', address: 'home', load: () => import('./home/home.page').then((m) => m.HomePage) }],
};
