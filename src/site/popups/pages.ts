/*
 * Registers the pop-ups screen and loads its component only when it is needed.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const sitePopupScreens: ScreenEntry[] = [
  {
    name: 'site-popups',
    address: 'site/popups',
    load: () => import('./site-popups.component').then((m) => m.SitePopupsComponent),
  },
];
