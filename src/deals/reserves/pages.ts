/*
 * Makes the reserve form, the reserve details and a reserve block known by name, with the code of
 * each imported when its load function runs.
 */
import type { BlockEntry, ScreenEntry } from '#core/navigation/area';

/**
 * The names are the ones passed to openModal().
 */
export const reserveScreens: ScreenEntry[] = [
  {
    name: 'PropertyReserveFormComponent',
    load: () => import('./property-reserve-form.component').then((m) => m.PropertyReserveFormComponent),
  },
  {
    name: 'PropertyReserveDetailsComponent',
    load: () => import('./property-reserve-details.component').then((m) => m.PropertyReserveDetailsComponent),
  },
];

export const reserveBlocks: BlockEntry[] = [
  { name: 'reserve', load: () => import('./reserve.component').then((m) => m.ReserveComponent) },
];
