/*
 * Maps the screen name RealEstatePage to a lazy import of its component.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const agencyScreens: ScreenEntry[] = [
  { name: 'RealEstatePage', load: () => import('./real-estate.page').then((m) => m.RealEstatePage) },
];
