/*
 * Lists the file manager as a screen whose code loads on demand.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const siteFileScreens: ScreenEntry[] = [
  { name: 'FileManagerComponent', load: () => import('./file-manager.component').then((m) => m.FileManagerComponent) },
];
