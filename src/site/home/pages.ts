/*
 * Registers the screen at site/layout and imports its component only when load is called.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const siteHomeScreens: ScreenEntry[] = [
  {
    name: 'site-configuration',
    address: 'site/layout',
    load: () => import('./site-configuration.component').then((m) => m.SiteConfigurationComponent),
  },
];
