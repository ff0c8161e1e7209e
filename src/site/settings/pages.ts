/*
 * Registers the settings form as a screen and as a block, and the scripts editor as a block,
 * importing each component only when its `load` is called.
 */
import type { BlockEntry, ScreenEntry } from '#core/navigation/area';

export const siteSettingsScreens: ScreenEntry[] = [
  {
    name: 'settings/site',
    address: 'settings/site',
    load: () => import('./site-settings.component').then((m) => m.SiteSettingsComponent),
  },
];

export const siteSettingsBlocks: BlockEntry[] = [
  { name: 'site-settings', load: () => import('./site-settings.component').then((m) => m.SiteSettingsComponent) },
  {
    name: 'site-scripts-modal',
    load: () => import('./site-scripts-modal.component').then((m) => m.SiteScriptsModalComponent),
  },
];
