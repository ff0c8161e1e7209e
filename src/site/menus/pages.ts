/*
 * Declares the site menu's screen, whose component is imported on demand.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const siteMenuScreens: ScreenEntry[] = [
  {
    name: 'site-menu',
    address: 'site/menus',
    load: () => import('./site-menu.component').then((m) => m.SiteMenuComponent),
  },
];
