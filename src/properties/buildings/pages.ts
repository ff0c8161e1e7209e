/*
 * Registers the sales mirror block and two building screens by name, with dynamic imports, so that
 * a component's code is fetched only when its `load` is called.
 */
import type { BlockEntry, ScreenEntry } from '#core/navigation/area';

export const salesMirrorBlock: BlockEntry = {
  name: 'property-sales-mirror',
  load: () => import('./property-sales-mirror.component').then((m) => m.PropertySalesMirrorComponent),
};

export const buildingScreens: ScreenEntry[] = [
  {
    name: 'PropertyCloneModalComponent',
    load: () => import('./property-clone-modal.component').then((m) => m.PropertyCloneModalComponent),
  },
  {
    name: 'PropertyUnitiesComponent',
    load: () => import('./units/property-unities.component').then((m) => m.PropertyUnitiesComponent),
  },
];
